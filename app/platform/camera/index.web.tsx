import jsQR from 'jsqr';
import { useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { pickImages } from '../imagePicker/index.web';
import { room } from '../simulatedPhone';
import type { QrScannerProps } from './types';

export type * from './types';

type Label = { name: string; text: string };

/** The text of the QR code in a picture, null when there is none. */
export const readQrFromPicture = async (uri: string): Promise<string | null> => {
  const picture = await createImageBitmap(await (await fetch(uri)).blob());
  const { width, height } = picture;
  const context = new OffscreenCanvas(width, height).getContext('2d');
  if (!context) return null;
  context.drawImage(picture, 0, 0);
  return jsQR(context.getImageData(0, 0, width, height).data, width, height)?.data ?? null;
};

/**
 * Stands in for the phone's camera in a browser. The user chooses the QR code that it sees: the label of a simulated
 * device nearby, a typed text or a picture. It also sees the codes that the simulator holds before it.
 */
export function QrScanner({ onCode, paused = false, style, children }: QrScannerProps) {
  const [labels, setLabels] = useState<Label[]>([]);
  const [typedText, setTypedText] = useState('');
  const latest = useRef(onCode);
  latest.current = onCode;

  useEffect(() => {
    room<Label[]>('labels').then(setLabels, () => {});
  }, []);

  useEffect(() => {
    if (paused) return;
    let isLooking = true;
    const timer = setInterval(async () => {
      const { text } = await room<{ text: string }>('camera').catch(() => ({ text: '' }));
      if (text && isLooking) latest.current(text);
    }, 1000);
    return () => {
      isLooking = false;
      clearInterval(timer);
    };
  }, [paused]);

  const reportCode = (text: string | null) => {
    if (text && !paused) onCode(text);
  };
  const choosePicture = async () => {
    const [picture] = await pickImages().catch(() => []);
    if (picture) reportCode(await readQrFromPicture(picture.uri));
  };

  return (
    <View style={[styles.camera, style]}>
      <View style={styles.picture}>{children}</View>
      <ScrollView style={styles.room} contentContainerStyle={styles.content}>
        <Text style={styles.hint}>Simulated camera: choose what it sees</Text>
        <TextInput
          accessibilityLabel="Text of a QR code"
          placeholder="Text of a QR code"
          placeholderTextColor="#9aa0a6"
          style={styles.input}
          value={typedText}
          onChangeText={setTypedText}
          onSubmitEditing={() => reportCode(typedText)}
        />
        <Pressable accessibilityRole="button" onPress={choosePicture}>
          <Text style={styles.row}>A picture from this computer</Text>
        </Pressable>
        {labels.map(({ name, text }) => (
          <Pressable key={text} accessibilityRole="button" onPress={() => reportCode(text)}>
            <Text style={styles.row}>{name}</Text>
          </Pressable>
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  camera: { flex: 1, backgroundColor: '#3c4043' },
  picture: { flex: 3 },
  room: { flex: 2, backgroundColor: '#202124' },
  content: { padding: 16, gap: 8 },
  hint: { color: '#9aa0a6', fontSize: 13 },
  input: { color: '#e8eaed', borderColor: '#5f6368', borderWidth: 1, borderRadius: 8, padding: 10 },
  row: { color: '#e8eaed', fontSize: 15, paddingVertical: 10 },
});
