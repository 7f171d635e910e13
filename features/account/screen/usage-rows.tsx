/*
 * Turns a usage summary into settings rows: one for the total and one for each model. Numbers are
 * formatted for the locale that `dateLocaleForUi` gives for the UI's language.
 */
import type { UsageSummary } from "#contract/account/usage.ts";
import { dateLocaleForUi } from "#i18n/locale.ts";
import { useI18n } from "#i18n/t.ts";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { formatCost, formatCount } from "./usage-figures.ts";

interface UsageProps {
  /**
   * Undefined until a summary has been loaded, and after a load that failed without one.
   */
  summary: UsageSummary | undefined;
}

export function UsageRow({ summary, isLoading }: UsageProps & { isLoading: boolean }) {
  const { t, locale } = useI18n();
  const tag = dateLocaleForUi(locale);
  // Without a summary this stays undefined, and `isLoading` then decides whether the line keeps
  // its place.
  const detail =
    summary &&
    t("{runs} runs, {tokens} tokens", {
      runs: formatCount(summary.runs, tag),
      tokens: formatCount(summary.totalTokens, tag),
    });
  return (
    <SettingsRow
      title={t("Usage")}
      detail={detail ?? (isLoading ? " " : null)} // a blank keeps the line free
      value={formatCost(summary?.costUsd, tag)}
    />
  );
}

/**
 * The key joins provider and model, as two providers may offer a model of the same name. Without a
 * summary or models the group has no rows.
 */
export function ModelUsageGroup({ summary }: UsageProps) {
  const { t, locale } = useI18n();
  const tag = dateLocaleForUi(locale);
  return (
    <SettingsGroup>
      {summary?.models?.map(({ provider, model, modelCalls, totalTokens, costUsd }) => (
        <SettingsRow
          key={`${provider} ${model}`}
          title={model}
          detail={`${provider}, ${t("{calls} calls, {tokens} tokens", {
            calls: formatCount(modelCalls, tag),
            tokens: formatCount(totalTokens, tag),
          })}`}
          value={formatCost(costUsd, tag)}
        />
      ))}
    </SettingsGroup>
  );
}
