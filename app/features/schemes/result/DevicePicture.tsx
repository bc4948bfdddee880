import { useState } from 'react';
import { Image } from 'react-native';
import { IconTile } from '#/components/screen/IconTile';
import { devicePicture } from '../making/devicePicture';

type Props = { model: string; isOwn?: boolean; size?: number };

/** The cloud's picture of a model, or an icon if there is none. */
export function DevicePicture({ model, isOwn, size = 56 }: Props) {
  const [missing, setMissing] = useState<string>();
  if (isOwn || missing === model) {
    return <IconTile name={isOwn ? 'package-variant' : 'router-network'} tone="neutral" size={size} />;
  }
  return (
    <Image
      source={{ uri: devicePicture(model) }}
      onError={() => setMissing(model)}
      resizeMode="contain"
      aria-hidden
      style={{ width: size, height: size }}
    />
  );
}
