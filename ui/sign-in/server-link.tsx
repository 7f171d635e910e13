/*
 * Renders a link that names the custom server in use, or offers to choose one while the default is
 * in use. The visible text, the label for screen readers and the second line all follow from
 * whether there is a host to show.
 */
import { Pressable, StyleSheet, Text } from "react-native";
import { displayApiHost, usesCustomApiBase } from "#client/session/address.ts";
import { useI18n } from "#i18n/t.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { typeScale } from "../theme/tokens.ts";

interface ServerLinkProps {
  server: string;
  onPress: () => void;
}

/** Says at which server one signs in, and leads to the choice of another. */
export function ServerLink({ server, onPress }: ServerLinkProps) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  // The colour depends on the theme, so it is added while rendering and not in the static styles
  // below.
  const text = [styles.text, { color: mutedForeground }];
  // Undefined stands for the default server, whose host is not shown.
  const host = usesCustomApiBase(server) ? displayApiHost(server) : undefined;
  return (
    <Pressable
      {...textPressLook}
      role="button"
      aria-label={host ? `${t("Custom server")} ${host}` : t("Use a custom server")}
      onPress={onPress}
      style={styles.link}
    >
      <Text style={text}>{host ? t("Custom server") : t("Use a custom server")}</Text>
      {host ? <Text style={text}>{host}</Text> : null}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  link: {
    alignSelf: "center",
    justifyContent: "center",
    minHeight: 44,
    paddingHorizontal: 16,
    marginBottom: 8,
  },
  text: { ...typeScale.caption, textAlign: "center" },
});
