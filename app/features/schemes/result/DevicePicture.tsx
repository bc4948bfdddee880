import { useState } from 'react';
import { Image } from 'react-native';
import { IconTile } from '#/components/screen/IconTile';
import { devicePicture } from '../making/devicePicture';

type Props = { model: string; isOwn?: boolean; size?: number };

/** A model as the cloud shows it. What it has no picture of gets a sign. */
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
