import { StyleSheet, Text, View } from "react-native";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { type Translate, useI18n } from "#i18n/t.ts";
import { unescapeCardTitle } from "#shared/tools/approval-titles.ts";
import { askApproval } from "#shared/tools/approvals.ts";
import type { ToolApp } from "#shared/tools/tool-calls.ts";
import { ConnectorIcon } from "#ui/icons/connector-icon.tsx";
import { type DesignTokens, typeScale } from "#ui/theme/tokens.ts";
import { approvalDetail, approvalTitle } from "../presentation/approval-display.ts";
import type { MessageActionProps } from "../types.ts";
import { cardStyles } from "./card-styles.ts";
import { withShortMarkRuns } from "../markdown/budget.ts";

export interface AskCardTextProps {
  ask: MessageBlockOf<"ask">;
  actionProps: MessageActionProps;
  tokens: DesignTokens;
}

const noApps: readonly ToolApp[] = [];

function cardTexts(ask: MessageBlockOf<"ask">, t: Translate) {
  const approval = askApproval(ask);
  const friendly = approval && approvalTitle(approval, noApps, t);
  const own = ask.instructionUpdate ? t("Update instructions?") : unescapeCardTitle(ask.text);
  return {
    title: ask.text === "" ? "" : (friendly?.text ?? own),
    app: friendly?.app,
    detail: approval ? approvalDetail(approval, ask.detail, friendly?.rawName, t) : ask.detail,
  };
}

/** What is to be decided. The buttons or the answer stand below. */
export function AskCardText({ ask, actionProps, tokens }: AskCardTextProps) {
  const { t } = useI18n();
  const { title, app, detail } = cardTexts(ask, t);
  const isCode = (ask.detailFormat ?? (ask.approvalEffectId && "code")) === "code";
  const color = ask.detailFormat === "text" ? tokens.foreground : tokens.mutedForeground;
  return (
    <View style={cardStyles.texts}>
      {title ? (
        <View style={styles.title}>
          {app ? <ConnectorIcon name={app.name} logo={app.logo} size={18} /> : null}
          <Text
            {...actionProps}
            style={[typeScale.cardTitle, styles.text, { color: tokens.cardForeground }]}
          >
            {withShortMarkRuns(title)}
          </Text>
        </View>
      ) : null}
      {detail ? (
        <Text
          {...(title ? undefined : actionProps)}
          style={[isCode ? styles.code : typeScale.secondary, { color }]}
        >
          {withShortMarkRuns(detail)}
        </Text>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  title: { flexDirection: "row", alignItems: "center", gap: 8 },
  // Without the minimum a browser keeps a long address in one piece, and the card cuts its end off.
  text: { flexShrink: 1, minWidth: 0 },
  code: { ...typeScale.caption, fontFamily: "monospace" },
});
