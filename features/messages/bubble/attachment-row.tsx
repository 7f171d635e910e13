import { Text } from "react-native";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { useI18n } from "#i18n/t.ts";
import { formatFileSize } from "#shared/thread/file-size.ts";
import type { MessageActionProps } from "../types.ts";
import { MessageSurface } from "./message-surface.tsx";

export interface AttachmentRowProps {
  block: MessageBlockOf<"image" | "file">;
  color: string;
  sizeColor: string;
  actionProps: MessageActionProps;
  isPassive: boolean | undefined;
}

export function AttachmentRow({ block, color, sizeColor, ...surface }: AttachmentRowProps) {
  const { t } = useI18n();
  const isImage = block.kind === "image";
  const name = block.name || (isImage ? t("Image") : t("File"));
  const size = isImage ? "" : formatFileSize(block.size);
  return (
    <MessageSurface {...surface}>
      <Text
        style={{ fontSize: 15, lineHeight: 20, color }}
      >{`${isImage ? "🖼" : "📎"} ${name}`}</Text>
      {size ? (
        <Text style={{ marginTop: 4, fontSize: 13, lineHeight: 17, color: sizeColor }}>{size}</Text>
      ) : null}
    </MessageSurface>
  );
}
