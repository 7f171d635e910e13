import { useEffect, useEffectEvent } from "react";
import { View } from "react-native";
import { modelRoleChoiceKey } from "#contract/models/backups.ts";
import { MAX_MODEL_BACKUPS } from "#contract/models/roles.ts";
import { useI18n } from "#i18n/t.ts";
import { LateIndicator } from "#ui/controls/late-indicator.tsx";
import { AddRow } from "#ui/settings/add-row.tsx";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsError } from "#ui/settings/settings-status.tsx";
import { describeRoleChoice } from "./role-names.ts";
import { rolePickerRequest } from "./role-picker-request.ts";
import { RoleRow, RowNumber } from "./role-row.tsx";
import { roleList, type RoleSlot } from "./role-slots.ts";
import { type ModelRoleSettingsProps, roleOwnerKey, useModelRole } from "./use-model-role.ts";

/** A role's primary model, and the fallbacks that the server tries in turn when it fails. */
export function ModelRoleSettings(props: ModelRoleSettingsProps) {
  return <RoleGroup key={roleOwnerKey(props)} {...props} />;
}

function RoleGroup(props: ModelRoleSettingsProps) {
  const { t } = useI18n();
  const state = useModelRole(props);
  const { settings, busy, stale, error } = state;
  const isLoading = !settings && !error;
  const tellSettled = useEffectEvent(() => props.onSettled?.());
  useEffect(() => {
    if (!isLoading) tellSettled();
  }, [isLoading]);
  const emptyRows = settings?.primary === null ? 1 : 0;
  const list = settings ? roleList(settings) : [];
  const deployment = settings?.deploymentPrimary
    ? describeRoleChoice(settings.deploymentPrimary, state)
    : undefined;

  const numbered = (number: number) =>
    emptyRows + list.length > 1 ? <RowNumber number={number} /> : null;
  const picking = (slot: RoleSlot) => ({
    disabled: busy || stale,
    dimmed: stale, // a load is over too soon to be worth a flicker
    onPress() {
      if (settings) state.openPicker(rolePickerRequest(state, settings, slot));
    },
  });

  return (
    <SettingsGroup label={state.title}>
      {isLoading ? <SettingsRow title=" " detail=" " endSymbol={<LateIndicator />} /> : null}
      {emptyRows > 0 ? (
        <SettingsRow
          {...picking("empty primary")}
          leading={numbered(1)}
          title={deployment?.label ?? state.defaultLabel}
          detail={deployment?.providerName}
          chevron
        />
      ) : null}
      {settings
        ? list.map((choice, index) => (
            <RoleRow
              key={modelRoleChoiceKey(choice)}
              {...picking(index)}
              leading={numbered(emptyRows + index + 1)}
              state={state}
              settings={settings}
              choice={choice}
              index={index}
            />
          ))
        : null}
      {isLoading || (settings && settings.backups.length < MAX_MODEL_BACKUPS) ? (
        <AddRow
          {...picking("add")}
          title={t("Add fallback")}
          endSymbol={settings && busy ? <LateIndicator /> : null}
        />
      ) : null}
      {error ? (
        <View style={{ paddingVertical: 14 }}>
          <SettingsError text={error} />
        </View>
      ) : null}
      {error ? (
        <SettingsRow title={t("Retry")} disabled={busy} onPress={() => void state.store.load()} />
      ) : null}
    </SettingsGroup>
  );
}
