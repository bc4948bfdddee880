import { Component, type ReactNode, useCallback, useEffect, useMemo, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { toast } from '#/core/helpers/toast';
import { type Overlay, overlays, type ToastEntry } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { listenToControlKeys } from '../kit/controlKeys';
import { useIsTyping } from '../screen/AboveKeyboard';
import { useInsets } from '../screen/useInsets';
import { fill, size, space } from '../theme';
import { AlertDialog } from './AlertDialog';
import { onBackKey } from './backKey';
import { closeTop } from './closeTop';
import { LayerContext, MOTION_MS } from './layer';
import { PasswordQuestion } from './PasswordQuestion';
import { ToastBox } from './ToastBox';

type Layer = Overlay & { leaving: boolean };

/** Returns the layers to draw. A closed overlay stays in its place until its closing animation has ended. */
const nextLayers = (layers: readonly Layer[], openOverlays: readonly Overlay[]): Layer[] => {
  const overlaysById = new Map(openOverlays.map((overlay) => [overlay.id, overlay]));
  const drawnIds = new Set(layers.map(({ id }) => id));
  const newOverlays = openOverlays.filter(({ id }) => !drawnIds.has(id));
  return [
    ...layers.map((layer) => ({ ...(overlaysById.get(layer.id) ?? layer), leaving: !overlaysById.has(layer.id) })),
    ...newOverlays.map((overlay) => ({ ...overlay, leaving: false })),
    // A dialog that had to wait may belong below a sheet.
  ].sort((layer, otherLayer) => layer.id - otherLayer.id);
};

/**
 * Returns the overlays (dialogs, sheets and short messages) that are on the screen, also those just closing, and a
 * function that removes one after its closing animation.
 */
const useLayers = () => {
  const [layers, setLayers] = useState<Layer[]>(() => nextLayers([], overlays.shown()));
  useEffect(() => {
    const update = () => {
      const openOverlays = overlays.shown();
      setLayers((drawnLayers) => nextLayers(drawnLayers, openOverlays));
    };
    update();
    return overlays.subscribe(update);
  }, []);
  const removeLayer = useCallback(
    (id: number) => setLayers((drawnLayers) => drawnLayers.filter((layer) => layer.id !== id || !layer.leaving)),
    [],
  );
  return { layers, removeLayer };
};

/**
 * Draws all overlays (dialogs, sheets and short messages) above the application, which is its child or its sibling.
 * While a dialog covers the application, screen readers skip it.
 */
export function OverlayHost({ children }: { children?: ReactNode }) {
  const { layers, removeLayer } = useLayers();
  const [coveringIds, setCoveringIds] = useState<readonly number[]>([]);
  /** Called by each dialog that opens. Returns the function that uncovers what lies below the dialog. */
  const cover = useCallback((id: number) => {
    setCoveringIds((ids) => [...ids, id]);
    return () => setCoveringIds((ids) => ids.filter((otherId) => otherId !== id));
  }, []);
  useEffect(listenToControlKeys, []);
  const topId = layers.filter(({ leaving }) => !leaving).at(-1)?.id;
  // The listener that was added last is asked first, so it is added again with each new overlay.
  useEffect(() => (topId === undefined ? undefined : onBackKey(closeTop)), [topId]);

  const toasts = layers.filter(({ entry }) => entry.kind === 'toast');
  /** Everything below this layer is covered; -1 if none covers the application. */
  const coveringIndex = layers.findLastIndex(({ id }) => coveringIds.includes(id));
  const isCovered = coveringIndex >= 0;
  return (
    <>
      {children ? (
        <View
          // Otherwise phones would make this view only while a dialog is open, and rebuild all screens each time.
          collapsable={false}
          style={styles.app}
          aria-hidden={isCovered}
        >
          {children}
        </View>
      ) : null}
      {layers.map((layer, index) =>
        layer.entry.kind === 'toast' ? null : (
          <WindowLayer key={layer.id} {...{ layer, removeLayer, cover }} covered={index < coveringIndex} />
        ),
      )}
      <Toasts layers={toasts} removeLayer={removeLayer} />
    </>
  );
}

/** Removes a closed overlay once its closing animation has ended. */
const useDeparture = ({ id, leaving }: Layer, removeLayer: (id: number) => void) =>
  useEffect(() => {
    if (!leaving) return;
    const timer = setTimeout(() => removeLayer(id), MOTION_MS);
    return () => clearTimeout(timer);
  }, [id, leaving, removeLayer]);

type GuardProps = Overlay & { children: ReactNode };

/** Closes an overlay that throws, as the back button would. The other overlays and the application stay. */
class Guard extends Component<GuardProps, { failed: boolean }> {
  state = { failed: false };
  static getDerivedStateFromError = () => ({ failed: true });
  componentDidCatch(error: Error) {
    console.log('an overlay failed', error);
    const { id, entry } = this.props;
    if (entry.kind === 'element') entry.onBack?.();
    overlays.close(id);
    toast.show(I18n.t('common.errorOccur'));
  }
  render() {
    return this.state.failed ? null : this.props.children;
  }
}

/** Renders again only when its entry changes: content that opens another overlay would otherwise render forever. */
function Content({ id, entry }: Overlay) {
  return useMemo(() => {
    const close = () => overlays.close(id);
    if (entry.kind === 'alert') return <AlertDialog {...entry} close={close} />;
    if (entry.kind === 'password') return <PasswordQuestion {...entry} close={close} />;
    return entry.kind === 'element' ? entry.render(close) : null;
  }, [entry, id]);
}

type LayerProps = { layer: Layer; removeLayer: (id: number) => void };
type WindowProps = LayerProps & { covered: boolean; cover: (id: number) => () => void };

/** Draws one dialog, sheet or other overlay. While it closes, it ignores presses. */
function WindowLayer({ layer, covered, removeLayer, cover }: WindowProps) {
  const { id, entry, leaving } = layer;
  const isHidden = entry.kind === 'element' && !!entry.isCovered;
  useDeparture(layer, removeLayer);
  // A hidden overlay behaves like one that closes: it covers nothing, and gives the keyboard focus back.
  const layerState = useMemo(
    () => ({ leaving: leaving || isHidden, cover: () => cover(id) }),
    [leaving, isHidden, cover, id],
  );
  return (
    <LayerContext.Provider value={layerState}>
      <View
        collapsable={false}
        aria-hidden={leaving || covered}
        style={[styles.layer, leaving && styles.leaving, isHidden && styles.away]}
        onStartShouldSetResponderCapture={() => leaving}
      >
        <Guard id={id} entry={entry}>
          <Content id={id} entry={entry} />
        </Guard>
      </View>
      {/* Keeps these presses from the layers below. */}
      {leaving ? <View style={fill} /> : null}
    </LayerContext.Provider>
  );
}

type ToastsProps = { layers: Layer[]; removeLayer: (id: number) => void };

const FOOT_HEIGHT = 88;

/**
 * Shows short messages at the top, or by default just above the foot of the page or sheet, where they don't cover what
 * was just changed.
 */
function Toasts({ layers, removeLayer }: ToastsProps) {
  const insets = useInsets();
  const keyboard = (useIsTyping() && Keyboard.metrics()?.height) || 0;
  const padding = {
    paddingTop: insets.top + size.header + space.s,
    paddingBottom: Math.max(insets.bottom, keyboard) + FOOT_HEIGHT,
  };
  return (['top', 'bottom'] as const).map((place) => (
    <View key={place} style={[fill, styles.toasts, styles[place], padding]}>
      {layers
        .filter(({ entry }) => entry.kind === 'toast' && (entry.position === 'top') === (place === 'top'))
        .map((layer) => (
          <ToastLayer key={layer.id} layer={layer} removeLayer={removeLayer} />
        ))}
    </View>
  ));
}

function ToastLayer({ layer, removeLayer }: LayerProps) {
  const { id, leaving } = layer;
  const entry = layer.entry as ToastEntry;
  useDeparture(layer, removeLayer);
  return <ToastBox entry={entry} leaving={leaving} close={() => overlays.close(id)} />;
}

const styles = StyleSheet.create({
  app: { flex: 1 },
  // Browsers support "box-none" only in a style sheet, not in an inline style.
  layer: { ...fill, pointerEvents: 'box-none' },
  leaving: { pointerEvents: 'none' },
  away: { display: 'none' },
  toasts: { alignItems: 'center', gap: space.s, pointerEvents: 'box-none' },
  top: { justifyContent: 'flex-start' },
  bottom: { justifyContent: 'flex-end' },
});
