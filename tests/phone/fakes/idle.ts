import { fake } from "../device.ts";

/** Expo's modules that Android has and that do nothing here, until a fake adds to them. */
const modules = `ExpoAudio ExpoDocumentPicker ExpoFontUtils ExpoImageManipulator ExpoKeepAwake
  ExponentImagePicker ExpoRouter ExpoSpeech ExpoSpeechRecognition ExpoSystemUI
  ExpoBadgeModule ExpoNotificationScheduler ExpoNotificationChannelManager
  ExpoNotificationChannelGroupManager ExpoNotificationCategoriesModule ExpoNotificationsEmitter
  ExpoBackgroundNotificationTasksModule ExpoTopicSubscriptionModule ExpoNotificationsHandlerModule
  NotificationsServerRegistrationModule ExpoPushTokenManager`.split(/\s+/);

/** The classes that a library extends or patches as soon as it is imported. */
const classes = {
  ExpoAudio: ["AudioPlayer", "AudioRecorder"],
  ExpoCryptoAES: ["EncryptionKey", "SealedData"],
  ExpoImage: ["Image"],
};

export const idle = fake((device) => {
  for (const name of modules) device.expoModule(name);
  for (const [name, members] of Object.entries(classes)) {
    const module = device.expoModule(name);
    for (const member of members.filter((each) => !(each in module))) {
      device.expoModule(name, { [member]: class extends device.SharedObject {} });
    }
  }
});
