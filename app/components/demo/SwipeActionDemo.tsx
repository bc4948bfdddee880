/*
 * Shows one example of swipeable rows at a time, below a bar of buttons that choose it by name
 * from a table of components. Each example holds its own state. Where rows can be removed, a row
 * reports its id upward, the list state drops that id, and the row unmounts with the next render.
 * Hidden buttons reach their row through a ref, while the pulled distance comes back through
 * `onMove` into an animated value.
 */
import { type ComponentType, useRef, useState } from 'react';
import { Animated, ScrollView, SectionList, StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { useHeader } from '../header/useHeader';
import { Iconfont } from '../icon/Iconfont';
import { ActionSheet } from '../kit/ActionSheet';
import { Press } from '../kit/Press';
import { SwipeRow, type SwipeRowRef } from '../kit/SwipeRow';
import { usePageWidth } from '../pageWidth';
import { Screen } from '../screen/Screen';
import { Toast } from '../spare/Toast';
import { hairline, size, space, type } from '../theme';
import { words } from './words';

/**
 * Counts from 1, so a length of 3 gives 1, 2, 3. `PerRowConfig` relies on this when it turns an id
 * into an index.
 */
const numbersUpTo = (length: number) => Array.from({ length }, (_, index) => index + 1);
const nameOf = (id: number) => `${words('Row', '第')} ${id}${words('', ' 行')}`;

const Front = ({ text }: { text: string }) => (
  <View style={styles.front}>
    <Text style={type.row}>{text}</Text>
  </View>
);

type HiddenButtonsProps = {
  onClose: () => void;
  /** Names what the button does if it doesn't close the row. */
  label?: string;
  /**
   * Without it the delete button isn't drawn, as in `StandloneSwipeRow` and `Actions`.
   */
  onRemove?: () => void;
  /**
   * Scale of the icon on the delete button. Without it the icon keeps its normal size.
   */
  growth?: Animated.AnimatedInterpolation<number>;
};

/** The buttons behind a row, which show when it is pulled aside. */
const HiddenButtons = ({ onClose, label = words('Close', '关闭'), onRemove, growth }: HiddenButtonsProps) => (
  <View style={styles.back}>
    <Text style={styles.left}>{words('Left', '左侧')}</Text>
    <Press onPress={onClose} style={[styles.button, styles.close]}>
      <Text style={styles.light}>{label}</Text>
    </Press>
    {onRemove ? (
      <Press onPress={onRemove} aria-label={words('Delete', '删除')} style={[styles.button, styles.remove]}>
        <Animated.View style={growth && { transform: [{ scale: growth }] }}>
          <Iconfont name="shanchu" color={Colors.white} />
        </Animated.View>
      </Press>
    ) : null}
  </View>
);

type RowProps = {
  id: number;
  onRemove: (id: number) => void;
  toRight?: number;
  /**
   * The default of 150 is the width of the two hidden buttons, 75 each. A change to the width in
   * `styles.button` therefore calls for a change here.
   */
  toLeft?: number;
  preview?: number;
  growing?: boolean;
};

/**
 * A row that can be pulled to both sides, with a button that removes it from the list. With `growing`, the sign on that
 * button grows while the row is pulled.
 */
function SampleRow({ id, onRemove, toRight = 75, toLeft = 150, preview, growing }: RowProps) {
  const row = useRef<SwipeRowRef>(null);
  // The initialiser runs once, so the same animated value lasts for the row's whole life and
  // `onMove` keeps feeding the one that the interpolation reads.
  const [distance] = useState(() => new Animated.Value(0));
  // `onMove` flips the sign of the offset, so an offset of -60 arrives here as 60 and gives (60 -
  // 45) / 45, about a third of full size. Up to 45 the icon has scale 0, from 90 on scale 1.
  // Without the clamp, the scale would turn negative below 45 and pass 1 beyond 90.
  const growth = distance.interpolate({ inputRange: [45, 90], outputRange: [0, 1], extrapolate: 'clamp' });
  return (
    <SwipeRow
      ref={row}
      toRight={toRight}
      toLeft={toLeft}
      preview={preview}
      onMove={growing ? (offset) => distance.setValue(-offset) : undefined}
      back={
        <HiddenButtons
          growth={growing ? growth : undefined}
          onClose={() => row.current?.close()}
          onRemove={() => {
            // The row is told to close while it is still mounted. `onRemove` leads to its
            // unmounting, after which the ref is null.
            row.current?.close();
            onRemove(id);
          }}
        />
      }
    >
      <Front text={nameOf(id)} />
    </SwipeRow>
  );
}

/**
 * Each component that calls this gets its own ids 1 to 20. An id stays with its row: once 3 is
 * removed, the list goes 1, 2, 4, and no row is renumbered.
 */
const useRows = () => {
  const [rows, setRows] = useState(() => numbersUpTo(20));
  // The updater works on the latest ids, so two removals close together, such as two rows
  // shrinking at once, both take effect.
  const remove = (removedId: number) => setRows((ids) => ids.filter((id) => id !== removedId));
  return { rows, remove };
};

/**
 * Serves as two of the examples, with and without `growing`. Only the row with id 1 gets a
 * `preview`, so no other row takes over once it is removed.
 */
function Basic({ growing }: { growing?: boolean }) {
  const { rows, remove } = useRows();
  return (
    <ScrollView>
      {rows.map((id) => (
        <SampleRow key={id} id={id} onRemove={remove} growing={growing} preview={id === 1 ? -40 : undefined} />
      ))}
    </ScrollView>
  );
}

type Section = { number: number; data: number[] };

/**
 * Returns a copy and leaves the given section as it was. A section that loses its last row stays
 * in the list with empty `data`.
 */
const withoutRow = (section: Section, removedId: number): Section => ({
  ...section,
  data: section.data.filter((id) => id !== removedId),
});

/** Swipeable rows under headings. */
function Sections() {
  // Ids have to be unique across all sections, because they are the list's keys and `remove` looks
  // through every section. Section 2 gets 21 to 25. With eleven rows per section they would clash,
  // since 1 * 10 + 11 is 21 as well.
  const [sections, setSections] = useState(() =>
    numbersUpTo(5).map((number): Section => ({ number, data: numbersUpTo(5).map((row) => number * 10 + row) })),
  );
  const remove = (id: number) => setSections((current) => current.map((section) => withoutRow(section, id)));
  return (
    <SectionList
      sections={sections}
      keyExtractor={String}
      renderSectionHeader={({ section }) => (
        <Text style={styles.section}>{`${words('Section', '分组')} ${section.number}`}</Text>
      )}
      renderItem={({ item }) => <SampleRow id={item} onRemove={remove} />}
    />
  );
}

function PerRowConfig() {
  const { rows, remove } = useRows();
  // Draws a width from 20 to just under 170 for each row, once, so rows keep theirs on later
  // renders. The array isn't shortened when a row is removed, so id 5 still reads index 4.
  const [widths] = useState(() => rows.map(() => 20 + Math.random() * 150));
  return (
    <ScrollView>
      {rows.map((id) => (
        <SampleRow key={id} id={id} onRemove={remove} toRight={widths[id - 1]} toLeft={id % 2 ? 150 : 0} />
      ))}
    </ScrollView>
  );
}

/** Two rows that belong to no list. */
function StandloneSwipeRow() {
  // Two written-out hook calls keep their number and order fixed, as React requires. The array is
  // new in each render, but the refs in it stay the same.
  const rows = [useRef<SwipeRowRef>(null), useRef<SwipeRowRef>(null)];
  return (
    <View style={styles.alone}>
      {rows.map((row, index) => (
        <SwipeRow
          // biome-ignore lint/suspicious/noArrayIndexKey: there are two, and they stay
          key={index}
          ref={row}
          toRight={75}
          toLeft={75}
          back={<HiddenButtons onClose={() => row.current?.close()} />}
        >
          <Front text={words('By itself', '独立行')} />
        </SwipeRow>
      ))}
    </View>
  );
}

/** A row that is deleted by pulling it far to the side. It shrinks until it is gone. */
function ShrinkingRow({ id, onGone }: { id: number; onGone: () => void }) {
  const width = usePageWidth();
  // Starts at the height that `styles.front` also uses, so the box fits the row exactly until it
  // shrinks.
  const [height] = useState(() => new Animated.Value(size.row));
  // A ref changes at once, while a state would keep its old value until the next render and let a
  // second call of `shrink` through.
  const isShrinking = useRef(false);
  const shrink = () => {
    if (isShrinking.current) return;
    isShrinking.current = true;
    // The native driver can't animate `height`, so this runs in JavaScript. The parent drops the
    // id only when the animation ends; until then the rows below move up gradually instead of
    // jumping.
    Animated.timing(height, { toValue: 0, duration: 200, useNativeDriver: false }).start(onGone);
  };
  const back = (
    <View style={[styles.back, styles.remove]}>
      <Text style={[styles.light, styles.right]}>{words('Delete', '删除')}</Text>
    </View>
  );
  // The limit for pulling off follows the page: a width of 400 gives 240. `shrink` is the swipe
  // row's `onGone`, while this component's own `onGone` waits for the animation. The hidden
  // overflow cuts the content off as the box gets lower.
  return (
    <Animated.View style={[styles.shrinking, { height }]}>
      <SwipeRow back={back} pullOff={{ beyond: width * 0.6, onGone: shrink }}>
        <Front text={nameOf(id)} />
      </SwipeRow>
    </Animated.View>
  );
}

function SwipeToDelete() {
  const { rows, remove } = useRows();
  return (
    <ScrollView>
      {rows.map((id) => (
        <ShrinkingRow key={id} id={id} onGone={() => remove(id)} />
      ))}
    </ScrollView>
  );
}

/** Rows whose hidden button opens a sheet with more actions. */
function Actions() {
  // The sheet's callback looks the pressed index up in the same array that the sheet shows.
  // `cancelButtonIndex` has to follow the position of the cancel text if options are added.
  const openSheet = (id: number) => {
    const options = [words('Rename', '重命名'), words('Cancel', '取消')];
    ActionSheet.showActionSheetWithOptions({ options, cancelButtonIndex: 1, title: nameOf(id) }, (index) =>
      Toast.info(options[index] ?? ''),
    );
  };
  return (
    <ScrollView>
      {numbersUpTo(5).map((id) => (
        <SwipeRow
          key={id}
          toLeft={75}
          back={<HiddenButtons label={words('More', '更多')} onClose={() => openSheet(id)} />}
        >
          <Front text={nameOf(id)} />
        </SwipeRow>
      ))}
    </ScrollView>
  );
}

/**
 * The keys are at once the captions of the buttons and the stored choice, and the buttons appear
 * in the order written here.
 */
const examples: Record<string, ComponentType> = {
  Basic,
  SectionList: Sections,
  PerRowConfig,
  StandloneSwipeRow,
  SwipeToDelete,
  // Created once with the module. An arrow function made during a render would be a new component
  // type each time, and React would mount the list afresh and lose its state.
  SwipeValueBasedUi: () => <Basic growing />,
  Actions,
};

/** Shows rows that are pulled aside to reach the buttons behind them. The user chooses one of the examples. */
export default function SwipeActionDemo() {
  useHeader({ title: words('Swipeable rows', '滑动操作') });
  const [chosenName, setChosenName] = useState('Basic');
  // Choosing another example unmounts the current one, so removed rows are back when the user
  // returns to it.
  const Example = examples[chosenName] ?? Basic;
  return (
    <Screen
      scroll={false}
      top={
        <View style={styles.examples}>
          {Object.keys(examples).map((name) => (
            <Press
              key={name}
              onPress={() => setChosenName(name)}
              style={[styles.example, name === chosenName && styles.chosen]}
            >
              <Text numberOfLines={1} style={[type.note, name === chosenName && { color: Colors.text1 }]}>
                {name}
              </Text>
            </Press>
          ))}
        </View>
      }
    >
      <Example key={chosenName} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  examples: { flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -space.l },
  example: {
    width: '33.33%',
    height: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
  },
  chosen: { backgroundColor: Colors.text4 },
  front: {
    ...hairline,
    height: size.row,
    justifyContent: 'center',
    paddingHorizontal: space.l,
    backgroundColor: Colors.bg3,
  },
  back: { flex: 1, flexDirection: 'row', alignItems: 'center', backgroundColor: Colors.line4 },
  left: { ...type.text, flex: 1, paddingLeft: space.l },
  button: { width: 75, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
  close: { backgroundColor: Colors.primary5 },
  remove: { backgroundColor: Colors.danger5 },
  light: { ...type.label, color: Colors.white },
  right: { flex: 1, textAlign: 'right', paddingRight: space.l },
  section: {
    ...type.label,
    color: Colors.text2,
    padding: space.s,
    paddingHorizontal: space.l,
    backgroundColor: Colors.bg1,
  },
  alone: { gap: space.m },
  shrinking: { overflow: 'hidden' },
});
