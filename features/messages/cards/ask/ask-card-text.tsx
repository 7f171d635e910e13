import { StyleSheet, Text, View } from "react-native";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { type Translate, useI18n } from "#i18n/t.ts";
import { showHiddenCharacters, withShortMarkRuns } from "#shared/text/hidden-characters.ts";
import { askApproval } from "#shared/tools/approvals.ts";
import type { ToolApp } from "#shared/tools/tool-calls.ts";
import { ConnectorIcon } from "#ui/icons/connector-icon.tsx";
import { type DesignTokens, typeScale } from "#ui/theme/tokens.ts";
import { ShownCode } from "../../markdown/code/shown-code.tsx";
import { approvalDetail, approvalTitle } from "../../presentation/approval-display.ts";
import { mayNameApp } from "../../presentation/tool-display.ts";
import { useToolApps } from "../../presentation/use-tool-apps.ts";
import type { MessageActionProps } from "../../types.ts";
import { cardStyles } from "../card-styles.ts";
import { CardTitle } from "../card-texts.tsx";
import { plainAskTitle } from "./ask-labels.ts";

export interface AskCardTextProps {
  ask: MessageBlockOf<"ask">;
  actionProps: MessageActionProps;
  tokens: DesignTokens;
}

export function askCardTexts(ask: MessageBlockOf<"ask">, apps: readonly ToolApp[], t: Translate) {
  const approval = askApproval(ask);
  const friendly = approval && approvalTitle(approval, apps, t);
  const own = ask.instructionUpdate ? t("Update instructions?") : plainAskTitle(ask.text);
  const detail = approval ? approvalDetail(approval, ask.detail, friendly?.rawName, t) : ask.detail;
  // Marks for the direction of writing are at home in a question that approves nothing.
  const isApproved = ask.approvalEffectId !== undefined || ask.instructionUpdate !== undefined;
  const shown = isApproved ? showHiddenCharacters : String;
  return {
    title: ask.text === "" ? "" : shown(friendly?.text ?? own),
    app: friendly?.app,
    detail: shown(detail ?? ""),
  };
}

/** What is to be decided. The buttons or the answer stand below. */
export function AskCardText({ ask, actionProps, tokens }: AskCardTextProps) {
  const { t } = useI18n();
  const approval = askApproval(ask);
  const tool = approval?.kind === "tool" ? approval.tool : undefined;
  const apps = useToolApps(tool ? mayNameApp(tool) : false);
  const { title, app, detail } = askCardTexts(ask, apps, t);
  const isCode = (ask.detailFormat ?? (ask.approvalEffectId && "code")) === "code";
  const Detail = isCode ? ShownCode : Text;
  const color = ask.detailFormat === "text" ? tokens.foreground : tokens.mutedForeground;
  return (
    <View style={cardStyles.texts}>
      {title ? (
        <View style={styles.title}>
          {app ? <ConnectorIcon name={app.name} logo={app.logo} size={18} /> : null}
          <CardTitle {...actionProps}>{title}</CardTitle>
        </View>
      ) : null}
      {detail ? (
        <Detail
          accessibilityRole="text"
          {...(title ? undefined : actionProps)}
          style={[isCode ? styles.code : typeScale.secondary, { color }]}
        >
          {withShortMarkRuns(detail)}
        </Detail>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  title: { flexDirection: "row", alignItems: "center", gap: 8 },
  code: { ...typeScale.caption, fontFamily: "monospace" },
});
