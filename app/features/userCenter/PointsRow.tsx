import { useSelector } from 'react-redux';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { openPointsHelp } from './cloudPages';

/** The user's points. The page behind them has a button for help. */
export function PointsRow() {
  return (
    <Rows>
      <Row
        title={I18n.t('account.dorBi')}
        icon="wallet"
        iconColor={Colors.warning5}
        value={useSelector(({ app }: StoreState) => app.personIntegral ?? 0)}
        onPress={() => navigate('IntegralDetail', { onPressScan: openPointsHelp })}
      />
    </Rows>
  );
}
