import { type ReactNode, useState } from "react";
import { View } from "react-native";
import { Picture } from "#platform/media/picture.tsx";

interface AvatarPhotoProps {
  address: string;
  size: number;
  /** Stands there when the photo can't be drawn. */
  fallback: ReactNode;
  /** Shows through where the photo is transparent. */
  backdrop?: string;
}

export function AvatarPhoto({ address, size, fallback, backdrop }: AvatarPhotoProps) {
  const [broken, setBroken] = useState<string>();
  if (broken === address) return fallback;
  return (
    <View style={{ borderRadius: size / 2, backgroundColor: backdrop }}>
      <Picture
        source={address}
        size={size}
        fit="cover"
        isRound
        onError={() => setBroken(address)}
      />
    </View>
  );
}
