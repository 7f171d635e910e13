/*
 * Shows the settings of one group: its name, its members, and buttons to save or delete it. The
 * route's id is checked first, then a form is mounted for it, whose state and actions all come
 * from `useGroupSettings`. The components here only display that state and pass input back to it.
 */
import { View } from "react-native";
import { GROUP_NAME_MAX_LENGTH } from "#contract/text-limits.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { FormError } from "#ui/controls/form-error.tsx";
import { useHeaderHeightIfAny } from "#ui/controls/use-header-inset.ts";
import { FormPage } from "#ui/forms/form-page.tsx";
import { createFormStyles } from "#ui/forms/form-styles.ts";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsStatus } from "#ui/settings/settings-status.tsx";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { BotMemberPicker } from "./bot-member-picker.tsx";
import { NameField } from "./name-field.tsx";
import { useGroupSettings } from "./use-group-settings.ts";

/**
 * A route parameter can be missing or a list; both become "" and lead to the not-found screen. The
 * key mounts a new form when the id changes, which the hook requires, as it loads once and serves
 * a single group.
 */
export function GroupSettingsScreen() {
  const { groupId } = useRouteParams();
  const id = typeof groupId === "string" ? groupId : "";
  return id ? <GroupForm key={id} groupId={id} /> : <NotFoundScreen />;
}

function GroupForm({ groupId }: { groupId: string }) {
  const { t } = useI18n();
  const styles = useThemedStyles(createFormStyles);
  const form = useGroupSettings(groupId);
  const headerHeight = useHeaderHeightIfAny();
  // Name, members and buttons wait for the load, since the fields fall back to the loaded group
  // for whatever the person has not changed. An unknown group fails the load and is reported here
  // as well.
  if (!form.load.data)
    return (
      <SettingsPage>
        <SettingsStatus load={form.load} />
      </SettingsPage>
    );
  // The name's done key just closes the keyboard, as no submit handler is given; saving takes the
  // button. That button follows `canSave`, which needs a name that is not blank, a permitted
  // number of members and no save under way.
  return (
    <FormPage headerHeight={headerHeight}>
      <NameField
        placeholder={t("Group name")}
        value={form.name}
        onChangeText={form.setName}
        editable={!form.isSaving}
        maxLength={GROUP_NAME_MAX_LENGTH}
        blurOnSubmit
      />
      <BotMemberPicker
        bots={form.load.data.bots}
        selected={form.selected}
        onChange={form.setSelected}
        onOpenBot={({ id: botId, name }) =>
          openInOwnSpace({ pathname: "/bot-profile", params: { botId, name } })
        }
        disabled={form.isSaving}
      />
      <View style={styles.group}>
        <FormError text={form.error} />
        <NativeActionButton
          label={form.isSaving ? t("Saving…") : t("Save")}
          disabled={!form.canSave}
          onPress={form.save}
        />
        <NativeActionButton
          label={t("Delete group")}
          prominence="destructive"
          onPress={form.remove}
        />
      </View>
    </FormPage>
  );
}
