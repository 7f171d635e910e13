import { router, Stack } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { absoluteUrl } from "#contract/addresses/urls.ts";
import { SpaceAvailabilityPicker } from "#features/account/spaces/space-availability.tsx";
import { useI18n } from "#i18n/t.ts";
import { headerEdge, titleBetweenButtons } from "#platform/look/header-edge.ts";
import { catalogItemKey } from "#shared/integrations/catalog-accounts.ts";
import { gitImportParams, type PluginParams } from "#shared/integrations/plugin-params.ts";
import { showAddress, showHiddenCharacters } from "#shared/text/hidden-characters.ts";
import { NativeActionButton, type NativeActionButtonProps } from "#ui/controls/button.tsx";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { PluginIcon } from "#ui/icons/plugin-icon.tsx";
import { SettingsFooter } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsError, SettingsFailure } from "#ui/settings/settings-status.tsx";
import { type Colors, useThemedStyles } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { RowButton } from "../list-row.tsx";
import { Spinner } from "../spinner.tsx";
import { AppsSection, type PluginProps, SkillsSection } from "./plugin-sections.tsx";
import { usePluginActions } from "./use-plugin-actions.ts";
import { usePluginData } from "./use-plugin-data.ts";

/** Previews one plugin, and adds or removes its connector and its skills. */
export function PluginScreen() {
  // A link can lead here with any parameters, or with one twice, which makes it a list.
  const texts = Object.entries(useRouteParams()).filter(
    (entry): entry is [string, string] => typeof entry[1] === "string",
  );
  const given = Object.fromEntries(texts);
  const params = { ...gitImportParams(given["source"] ?? ""), ...given };
  const { source } = params;
  // The page names its source, so a link could else have it say a whole sentence.
  const isAddress = absoluteUrl(source) !== undefined || /^\S+$/.test(source);
  return isAddress ? <Plugin key={source} params={params} /> : <NotFoundScreen />;
}

function Plugin({ params }: { params: PluginParams }) {
  const { t } = useI18n();
  const styles = useThemedStyles(createStyles);
  const data = usePluginData(params);
  const actions = usePluginActions(params, data);
  const { name, description, load, install, plugin, previewError } = data;
  const skipped = plugin?.skipped.filter(({ kind }) => kind !== "unsupported_field") ?? [];

  return (
    <SettingsPage>
      <Stack.Screen
        options={{
          title: name,
          ...titleBetweenButtons,
          headerRight: () => <HeaderAction data={data} actions={actions} />,
        }}
      />
      <View style={styles.introduction}>
        <View style={styles.hero}>
          <PluginIcon name={name} logo={data.logo} site={data.site} size={56} />
          <View style={styles.names}>
            <Text numberOfLines={2} style={styles.name}>
              {name}
            </Text>
            <Text style={styles.address}>{showAddress(data.source)}</Text>
            <NativeActionButton
              label={t("View source")}
              icon={{ ios: "arrow.up.right", android: "open-outline", size: 16 }}
              variant="text"
              fill={false}
              onPress={() => void actions.viewSource()}
            />
          </View>
        </View>
        {description ? <Text style={styles.description}>{description}</Text> : null}
      </View>
      {install && (
        <SpaceAvailabilityPicker
          kind="install"
          id={install.id}
          availability={install.availability}
          onChanged={() => void load.reload()}
        />
      )}
      <SettingsError text={actions.error ?? (load.data ? load.error : undefined)} />
      {!load.data &&
        (load.error ? <SettingsFailure message={load.error} onRetry={load.retry} /> : <Spinner />)}
      {previewError ? <SettingsFailure message={previewError} onRetry={data.retryPreview} /> : null}
      {data.isPreviewing && <Spinner />}
      {params.skillsOnly !== "1" && <AppsSection data={data} actions={actions} />}
      <SkillsSection data={data} actions={actions} />
      {skipped.length > 0 && (
        <SettingsFooter>
          {t("Not added: {list}", {
            list: showHiddenCharacters(skipped.map((each) => each.name).join(", ")),
          })}
        </SettingsFooter>
      )}
    </SettingsPage>
  );
}

function HeaderAction({ data, actions }: PluginProps) {
  const { t } = useI18n();
  const { app, isManaged, isSkillsMode } = data;
  const isRunning = actions.busy === "header";
  const connectLabel = isRunning ? t("Connecting…") : t("Connect");
  const part = isSkillsMode ? "skills" : "connector";

  function button(): NativeActionButtonProps {
    if (app && data.isAppConnected) {
      const detail = { pathname: "/integrations", params: { app: catalogItemKey(app) } } as const;
      return {
        label: t("Added"),
        prominence: "secondary",
        onPress: () => router.dismissTo(detail),
      };
    }
    if (isManaged)
      return { label: connectLabel, onPress: app && (() => void actions.connect(app)) };
    if (data.parts.includes(part)) {
      const label = isRunning ? t("Removing…") : t("Remove");
      const onPress = () => void actions.removePart("header", part);
      return { label, prominence: "destructive", onPress };
    }
    const addLabel = isRunning ? t("Adding…") : t("Add");
    const onPress = () => void actions.addPart("header", part);
    return { label: isSkillsMode ? addLabel : connectLabel, onPress };
  }

  return (
    <RowButton
      key={(data.plugin ?? app) && data.name} // the label doesn't say what is connected
      prominence="primary"
      {...button()}
      disabled={actions.busy !== undefined || (isManaged ? !app : !data.plugin)}
      isGuarded
      style={{ marginStart: 20, marginEnd: headerEdge }}
    />
  );
}

const createStyles = (native: Colors) =>
  StyleSheet.create({
    introduction: { gap: 12, paddingHorizontal: 16 },
    hero: { flexDirection: "row", alignItems: "center", gap: 16 },
    names: { flex: 1 },
    name: { ...typeScale.title, color: native.label },
    address: { ...typeScale.secondary, color: native.secondaryLabel },
    description: { ...typeScale.body, color: native.secondaryLabel },
  });
