import { useSelector } from 'react-redux';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Colors } from '#/core/constants/Colors';
import { hasRoute } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { openPointsHelp } from './cloudPages';
import { goTo } from './goTo';

/** What the user has earned; the page behind it has a button for help. */
export function PointsRow() {
  const name = I18n.t('account.dorBi');
  return (
    <Rows>
      <Row
        title={name}
        icon="wallet"
        iconColor={Colors.warning5}
        arrow={hasRoute('IntegralDetail')}
        value={useSelector(({ app }: StoreState) => app.personIntegral ?? 0)}
        onPress={() => goTo(name, 'IntegralDetail', { onPressScan: openPointsHelp })}
      />
    </Rows>
  );
}
