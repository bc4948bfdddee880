/*
 * Shows a network as a map that can be moved, zoomed and folded. The set of open branches
 * determines the layout, which is cut into cells at two levels of detail, and just the cells in
 * sight are mounted. The position lives in a ref and in animated values, so moving the map needs
 * no render until other cells come into view. Touch, wheel, keys and buttons lead to `show`, which
 * limits the position, applies it and asks `refresh` for the cells; folding sets the position
 * itself and lets the new layout refresh them.
 */
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Animated, type LayoutChangeEvent, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { TopoNode } from '#/services/cloud/topology';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { useKeys } from '../media/useKeys';
import { touchSurface, useTouch } from '../media/useTouch';
import { useWheel } from '../media/useWheel';
import { type Place, zoomAt } from '../media/zoom';
import { focusRing, radius, shadow, size, space } from '../theme';
import { MapCell } from './MapCell';
import { cellSizes, cellsIn, cutIntoCells } from './mapCells';
import { layOut, nodeAt, type Rect } from './mapLayout';
import { firstOpen, toMapNode } from './mapNodes';

type Props = {
  /** The Internet with all that hangs on it. */
  root: TopoNode;
  /** A device without others below it was pressed. */
  onPress?: (device: TopoNode) => void;
  style?: StyleProp<ViewStyle>;
};

type Size = { width: number; height: number };

/**
 * Upper limit for zooming in.
 */
const LARGEST = 1.6;
/** Below this scale a device is a dot. */
const FAR = 0.42;
/** A map that would be smaller than this as a whole starts at its top, and larger. */
const LEGIBLE = 0.62;
/**
 * Also the scale to which a tap on the dots zooms in.
 */
const FIRST = 0.78;
/** New cells wait for each other, so that no frame has to draw many. */
const CELLS_A_FRAME = 1;
/**
 * The share of its speed that a thrown map keeps per 16 ms: after 32 ms, 0.94 ** 2, or about 0.88.
 */
const FRICTION = 0.94;
/** How far one press of an arrow key moves the map. */
const STEP = 80;

/**
 * Centres the map sideways and puts its top at the frame's top, without ever enlarging it. A map
 * 1000 wide and 400 high in a frame of 400 by 600 gets the scale 0.4.
 */
const fitting = ({ x, y, width, height }: Rect, frame: Size): Place => {
  const scale = Math.min(frame.width / width, frame.height / height, 1);
  return {
    scale,
    x: frame.width / 2 - (x + width / 2) * scale,
    y: -y * scale,
  };
};

/** The Internet in the middle of the upper edge, large enough to read. */
const startAt = ({ width }: Size): Place => ({ scale: FIRST, x: width / 2, y: 0 });

/** Whatever happens, a corner of the map stays in the frame. */
const held = (place: Place, { x, y, width, height }: Rect, frame: Size): Place => {
  // Limits one axis so that `rest` pixels stay covered: half the frame, or the whole map if that
  // is shorter. With a room of 400 and a map from 0 to 1000 at scale 1, `at` stays between -800
  // and 200.
  const along = (at: number, start: number, length: number, room: number) => {
    const rest = Math.min(room / 2, length * place.scale);
    return Math.min(Math.max(at, rest - (start + length) * place.scale), room - rest - start * place.scale);
  };
  return { scale: place.scale, x: along(place.x, x, width, frame.width), y: along(place.y, y, height, frame.height) };
};

/**
 * A network's devices as they hang together: to move, to zoom, and to fold branch by branch. Another network takes another
 * `key`.
 */
export function TopologyMap({ root, onPress, style }: Props) {
  const top = useMemo(() => toMapNode(root), [root]);
  // Computed at mount only, so a new reading of `root` keeps what the user has folded.
  const [open, setOpen] = useState(() => firstOpen(top));
  const layout = useMemo(() => layOut(top, open), [top, open]);
  const cells = useMemo(
    () => ({ near: cutIntoCells(layout, cellSizes.near), far: cutIntoCells(layout, cellSizes.far) }),
    [layout],
  );
  const surface = useRef<View>(null);
  const [frame, setFrame] = useState<Size>();
  // The truth about the position; `moved` mirrors it for drawing, so both must be set together.
  const place = useRef<Place>({ x: 0, y: 0, scale: 1 });
  const [moved] = useState(() => ({
    x: new Animated.Value(0),
    y: new Animated.Value(0),
    scale: new Animated.Value(1),
  }));
  // Names of the mounted cells: the kind, a space and the cell's key.
  const [shown, setShown] = useState<readonly string[]>([]);
  // Lets `refresh` and `show` keep their identity and still read the values of the last render.
  const latest = useRef({ cells, layout, frame });
  latest.current = { cells, layout, frame };

  /** Brings the cells up to date, a few in each frame. */
  const next = useRef(0);
  const refresh = useCallback((atOnce = false) => {
    const work = () => {
      // A call with `atOnce` may come while a frame is pending; that frame would repeat the work.
      cancelAnimationFrame(next.current);
      next.current = 0;
      const { cells: all, frame: room } = latest.current;
      if (!room) return;
      const { x, y, scale } = place.current;
      // The frame in the map's own coordinates: with x = -200, scale 0.5 and a width of 400, it
      // starts at 400 and is 800 wide.
      const part = { x: -x / scale, y: -y / scale, width: room.width / scale, height: room.height / scale };
      const kind = scale < FAR ? 'far' : 'near';
      const wanted = cellsIn(all[kind], part).map(({ key }) => `${kind} ${key}`);
      setShown((now) => {
        const missing = wanted.filter((key) => !now.includes(key));
        const coming = atOnce ? missing : missing.slice(0, CELLS_A_FRAME);
        const done = coming.length === missing.length;
        // Checking `next.current` keeps it to one pending frame, even if React runs this updater
        // twice.
        if (!done && !next.current) next.current = requestAnimationFrame(work);
        // Cells of the other kind stay until these are complete: no hole shows in between.
        const kept = now.filter((key) => wanted.includes(key) || (!done && !key.startsWith(kind)));
        // Returning the same array when nothing changed spares a render.
        return coming.length || kept.length < now.length ? [...kept, ...coming] : now;
      });
    };
    if (atOnce) work();
    else if (!next.current) next.current = requestAnimationFrame(work);
  }, []);

  const show = useCallback(
    (to: Place) => {
      const { layout: now, frame: room } = latest.current;
      if (!room) return;
      // Later steps start from the limited position, so a drag past the edge doesn't add up.
      place.current = held(to, now.bounds, room);
      for (const part of ['x', 'y', 'scale'] as const) moved[part].setValue(place.current[part]);
      refresh();
    },
    [moved, refresh],
  );

  const glide = useRef(0);
  const stop = useCallback(() => cancelAnimationFrame(glide.current), []);
  // Lets the map glide on after a drag. The speed is in pixels per millisecond; from a speed of 1
  // it takes about 64 frames of 16 ms to fall below 0.02, where it ends.
  const throwOn = (speed: { x: number; y: number }) => {
    let { x, y } = speed;
    let before = performance.now();
    const step = (now: number) => {
      // After a stalled frame the map would otherwise jump by the whole delay.
      const time = Math.min(now - before, 40);
      before = now;
      const slower = FRICTION ** (time / 16);
      x *= slower;
      y *= slower;
      if (Math.hypot(x, y) < 0.02) return;
      show({ ...place.current, x: place.current.x + x * time, y: place.current.y + y * time });
      glide.current = requestAnimationFrame(step);
    };
    glide.current = requestAnimationFrame(step);
  };
  useEffect(
    () => () => {
      stop();
      cancelAnimationFrame(next.current);
    },
    [stop],
  );

  // Plain numbers as dependencies: `onLayout` makes a new object each time, but only a changed
  // size places the map anew.
  const width = frame?.width;
  const height = frame?.height;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new reading of the network moves nothing
  useLayoutEffect(() => {
    if (!width || !height) return;
    const whole = fitting(layout.bounds, { width, height });
    show(whole.scale < LEGIBLE ? startAt({ width, height }) : whole);
    // Replaces the frame that `show` has just requested, so that all cells are there before the
    // first paint.
    refresh(true);
  }, [width, height]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: folding changes what the cells hold
  useLayoutEffect(() => refresh(true), [layout]);

  const zoom = (factor: number, x: number, y: number) => {
    if (!frame) return;
    // A large network can be zoomed out until all of it fits, and a small one at least to where
    // dots begin.
    const least = Math.min(fitting(layout.bounds, frame).scale, FAR);
    show(zoomAt(place.current, factor, x, y, least, LARGEST));
  };
  useWheel(surface, zoom);

  const press = (px: number, py: number) => {
    const { x, y, scale } = place.current;
    // Dots are too small to aim at, so a tap zooms in around its point: at scale 0.3 by a factor
    // of 2.6.
    if (scale < FAR) return zoom(FIRST / scale, px, py);
    // Undoes the transform: with x = 100 and scale 0.5, a tap at 200 hits the map at 200.
    const hit = nodeAt(layout, (px - x) / scale, (py - y) / scale);
    if (!hit) return;
    const { node } = hit;
    if (!node.children.length) return node.device && onPress?.(node.device);
    // A copy, because `layout` is computed anew only for another set.
    const changed = new Set(open);
    // `delete` returns false if the branch wasn't open, and then it is opened.
    if (!changed.delete(node.id)) changed.add(node.id);
    // The pressed node stays under the finger while everything around it moves.
    const after = layOut(top, changed).nodes.find((each) => each.node.id === node.id);
    if (after) {
      // If the node moves from 300 to 360 at scale 0.5, the map shifts by -30. This bypasses
      // `show`, which would still apply the bounds of the old layout.
      place.current = { scale, x: x + (hit.x - after.x) * scale, y: y + (hit.y - after.y) * scale };
      for (const part of ['x', 'y'] as const) moved[part].setValue(place.current[part]);
    }
    setOpen(changed);
  };

  const touch = useTouch({
    onStart: stop,
    onMove: ({ dx, dy, factor, x, y }) => {
      if (factor !== 1) zoom(factor, x, y);
      // Reads the position again, since the zoom above may have changed it.
      show({ ...place.current, x: place.current.x + dx, y: place.current.y + dy });
    },
    onEnd: throwOn,
    onTap: press,
  });

  const middle = (factor: number) => () => frame && zoom(factor, frame.width / 2, frame.height / 2);
  const showAll = () => frame && show(fitting(layout.bounds, frame));
  // An arrow moves the view its way, so the map goes the opposite way: ArrowLeft adds 80 to x.
  const move = (dx: number, dy: number) => () =>
    show({ ...place.current, x: place.current.x + dx * STEP, y: place.current.y + dy * STEP });
  useKeys(
    {
      ArrowLeft: move(1, 0),
      ArrowRight: move(-1, 0),
      ArrowUp: move(0, 1),
      ArrowDown: move(0, -1),
      '+': middle(1.5),
      '-': middle(1 / 1.5),
      0: showAll,
    },
    surface,
  );
  const { online, all } = top.count;
  // The order matters: with the translation first, a point p lands at x + p * scale, as `press`
  // and `refresh` assume.
  const transform = [{ translateX: moved.x }, { translateY: moved.y }, { scale: moved.scale }];
  const content = useMemo(
    () =>
      shown.map((name) => {
        const kind = name.startsWith('far') ? 'far' : 'near';
        // After folding, a name may have no cell in the new layout; it draws nothing until
        // `refresh` drops it.
        const cell = cells[kind].get(name.slice(kind.length + 1));
        return cell && <MapCell key={name} cell={cell} far={kind === 'far'} />;
      }),
    [shown, cells],
  );
  return (
    <View
      style={[styles.frame, style]}
      onLayout={({ nativeEvent: { layout: box } }: LayoutChangeEvent) =>
        setFrame({ width: box.width, height: box.height })
      }
    >
      <View
        ref={surface}
        role="img"
        aria-label={I18n.t('components.onlineOf', { online, all })}
        tabIndex={0}
        style={styles.surface}
        {...touch}
      >
        <Animated.View pointerEvents="none" style={[styles.map, { transform }]}>
          {content}
        </Animated.View>
      </View>
      <View style={styles.buttons}>
        {(
          [
            ['components.zoomIn', 'magnify-plus', middle(1.5)],
            ['components.zoomOut', 'magnify-minus', middle(1 / 1.5)],
            ['components.showAll', 'fullscreen', showAll],
          ] as const
        ).map(([label, icon, onButton]) => (
          <Press key={icon} aria-label={I18n.t(label)} onPress={onButton} style={styles.button}>
            <Iconfont name={icon} size={22} color={Colors.text2} />
          </Press>
        ))}
      </View>
    </View>
  );
}

/**
 * The map has no size of its own and scales around its top left corner, which keeps the position's
 * arithmetic free of offsets.
 */
const styles = StyleSheet.create({
  frame: { flex: 1, overflow: 'hidden', backgroundColor: Colors.bg3 },
  surface: { ...touchSurface, ...focusRing, outlineOffset: -2, flex: 1, cursor: 'pointer' },
  map: { position: 'absolute', left: 0, top: 0, width: 0, height: 0, transformOrigin: [0, 0, 0] },
  buttons: {
    position: 'absolute',
    right: space.m,
    bottom: space.m,
    borderRadius: radius.tile,
    backgroundColor: Colors.bg3,
    ...shadow.raised,
  },
  button: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
});
