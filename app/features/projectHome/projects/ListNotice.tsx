import { StyleSheet, View } from 'react-native';
import { tell } from '#/components/overlay/tell';
import { Notice } from '#/components/screen/Notice';
import { radius, shadow, space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

const explainNoInternet = () => tell('projectV2.noInternetTitle', I18n.t('projectV2.noInternetText'));

type Props = {
  isOffline: boolean;
  /** Some projects could not be read. */
  isPart: boolean;
  onRetry: () => void;
  /** There is a button below it. */
  isAboveButton: boolean;
};

/**
 * Says that the list may be out of date or incomplete. It comes by itself, so it lies over the rows: above them it would
 * push away what the user is about to press.
 */
export function ListNotice({ isOffline, isPart, onRetry, isAboveButton }: Props) {
  if (!isOffline && !isPart) return null;
  return (
    <View style={[styles.place, isAboveButton && styles.aboveButton]}>
      {isOffline ? (
        <Notice
          key="offline"
          tone="danger"
          icon="zhuyi"
          text={I18n.t('projectV2.currentNetUseless')}
          action={I18n.t('projectV2.why')}
          onAction={explainNoInternet}
        />
      ) : (
        <Notice
          key="part"
          tone="warning"
          text={I18n.t('projectV2.partlyRead')}
          action={I18n.t('common.retry')}
          onAction={onRetry}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    left: space.l,
    right: space.l,
    bottom: space.l,
    borderRadius: radius.card,
    ...shadow.raised,
  },
  aboveButton: { bottom: 52 + space.l + space.m },
});
