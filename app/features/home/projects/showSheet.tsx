import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Surface } from '#/components/overlay/Surface';
import { space } from '#/components/theme';
import { overlays } from '#/core/overlays';

/** Asks something in a sheet that slides up from the bottom. The back button and a tap beside it close it. */
export const showSheet = (title: string, content: (close: () => void) => ReactNode) =>
  overlays.show({
    kind: 'element',
    render: (close) => (
      <Surface
        position="bottom"
        backdropOpacity={0.3}
        onBackdrop={close}
        onSwipe={close}
        label={title}
        style={styles.sheet}
      >
        <SheetHead title={title} onClose={close} />
        {content(close)}
      </Surface>
    ),
  });

const styles = StyleSheet.create({ sheet: { minHeight: 300, paddingBottom: space.xl } });
