// Expo's own preset, with one difference: a browser runs worklets as the functions that they are,
// and needs no second copy of their source to send to another thread.
module.exports = (api) => {
  const isPage = api.caller((caller) => caller?.platform) === "web";
  const preset = "expo/internal/babel-preset";
  if (!isPage) return { presets: [preset] };
  const worklets = ["react-native-worklets/plugin", { omitNativeOnlyData: true }];
  return { presets: [{ plugins: [worklets] }, [preset, { worklets: false, reanimated: false }]] };
};
