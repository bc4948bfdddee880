import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { ModalSheet } from '../overlay/ModalSheet';
import { SheetHead } from '../overlay/SheetHead';
import { radius, size, space, type } from '../theme';

export type ChooseProps = {
  isOpen: boolean;
  /** Has to set `isOpen` to false. */
  onClosed?: () => void;
  _tabCreateOrScan?: (way: 'scan' | 'create') => void;
  navigation?: unknown;
};

type Props = Pick<ChooseProps, 'isOpen' | 'onClosed'> & {
  title: string;
  onHelp?: () => void;
  minHeight: number;
  /** Above the cards. */
  question?: string;
  children: ReactNode;
};

/** A sheet with two cards side by side, one for each way of adding devices. */
export const ChooseSheet = ({ isOpen, onClosed, title, onHelp, minHeight, question, children }: Props) => (
  <ModalSheet
    isOpen={isOpen}
    position="bottom"
    coverScreen
    backdropOpacity={0.3}
    swipeToClose={false}
    onDismiss={onClosed}
    label={title}
    style={{ minHeight }}
  >
    <SheetHead
      title={title}
      onClose={onClosed}
      right={
        onHelp && (
          <Press aria-label={I18n.t('components.help')} onPress={onHelp} style={styles.help}>
            <Iconfont name="yiwenshuoming" color={Colors.text3} />
          </Press>
        )
      }
    />
    {question ? <Text style={styles.question}>{question}</Text> : null}
    <View style={styles.cards}>{children}</View>
  </ModalSheet>
);

const FOOT_HEIGHT = 40;

type CardProps = {
  picture: ReactNode;
  name: string;
  way: string;
  onPress: () => void;
  /** Stands at the lower edge. */
  children?: ReactNode;
};

export const ChooseCard = ({ picture, name, way, onPress, children }: CardProps) => (
  <Press onPress={onPress} style={styles.card} pressedStyle={styles.pressed}>
    {picture}
    <Text style={styles.name}>{name}</Text>
    <Text style={styles.way}>{way}</Text>
    {children ? <View style={styles.foot}>{children}</View> : null}
  </Press>
);

const styles = StyleSheet.create({
  help: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
  question: {
    ...type.text,
    color: Colors.text2,
    paddingHorizontal: space.l,
    paddingBottom: space.l,
  },
  cards: { flex: 1, flexDirection: 'row', gap: space.m, paddingHorizontal: space.l, paddingBottom: space.l },
  card: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs,
    paddingHorizontal: space.m,
    paddingVertical: FOOT_HEIGHT,
    borderWidth: 1,
    borderColor: Colors.line2,
    borderRadius: radius.card,
  },
  pressed: { backgroundColor: Colors.primary01, borderColor: Colors.primary5 },
  name: { ...type.name, textAlign: 'center', marginTop: space.xs },
  way: { ...type.text, color: Colors.text2, textAlign: 'center' },
  foot: { position: 'absolute', bottom: 0 },
});
