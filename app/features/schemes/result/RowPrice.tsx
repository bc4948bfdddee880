import { StyleSheet, Text } from 'react-native';
import { Press } from '#/components/kit/Press';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { SchemeDeviceRow } from '../making/schemeRecords';
import { money } from './money';
import { WITHHELD } from './quoteRows';
import { quoteText } from './quoteTexts';

type Props = {
  row: SchemeDeviceRow;
  /** The customer, who looks on, must not see prices. */
  isHidden?: boolean;
  onSignIn?: () => void;
};

export const countOf = ({ num }: SchemeDeviceRow) => `× ${num || 0}`;

/**
 * Shows the price of one device and how many there are. A price that the cloud only tells signed-in users is replaced
 * by a link to sign in, a hidden one by 0.
 */
export const RowPrice = ({ row, isHidden, onSignIn }: Props) => {
  if (Number(row.marketPrice) === WITHHELD) {
    return (
      <>
        <Text style={type.label}>{countOf(row)}</Text>
        {onSignIn ? (
          <Press reach={8} onPress={onSignIn}>
            <Text style={styles.link}>{I18n.t('makeSchemes.loginShowPrice')}</Text>
          </Press>
        ) : null}
      </>
    );
  }
  return (
    <Text style={type.label}>
      {`${money(isHidden ? 0 : row.marketPrice)} / ${row.unit || quoteText('unit')} ${countOf(row)}`}
    </Text>
  );
};

const styles = StyleSheet.create({ link: { ...type.text, color: Colors.primary5 } });
