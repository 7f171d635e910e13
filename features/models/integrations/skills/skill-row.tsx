import type { SettingsRowProps } from "#ui/settings/settings-row.tsx";
import { ListRow, SymbolSquare } from "../list-row.tsx";
import { SkillSymbol } from "./skill-symbol.tsx";

export function SkillRow(row: Omit<SettingsRowProps, "leading">) {
  const symbol = (
    <SymbolSquare>
      <SkillSymbol size={17} />
    </SymbolSquare>
  );
  return <ListRow {...row} leading={symbol} />;
}
