import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";

export function SkillSymbol({ size = 15 }: { size?: number }) {
  const { mutedForeground } = useMobileTokens();
  return (
    <NativeSymbol
      ios="doc.text"
      android="document-text-outline"
      size={size}
      color={mutedForeground}
    />
  );
}
