import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { getImage } from '../picture/getImage';
import { Picture } from '../picture/Picture';
import { IconTile } from '../screen/IconTile';
import { ChooseCard, type ChooseProps, ChooseSheet } from './ChooseSheet';
import { explainWays } from './explainWays';

/**
 * A sheet on which the user chooses how to add devices: by scanning a code, or over their Wi-Fi. It is the earlier form
 * of `ChooseProjectMethod`.
 */
export function ChooseProjectMethodOld({ isOpen, onClosed, _tabCreateOrScan }: ChooseProps) {
  const isIntl = Constant.isIntlVersion();
  const scan = () => _tabCreateOrScan?.('scan');
  const connect = () => _tabCreateOrScan?.('create');
  return (
    <ChooseSheet
      isOpen={isOpen}
      onClosed={onClosed}
      onHelp={isIntl ? () => explainWays(scan, connect, onClosed) : undefined}
      title={I18n.t('projectV2.pleaseSelectAddWay')}
      minHeight={300}
    >
      <ChooseCard
        picture={<IconTile name="saoma" size={64} round />}
        name={I18n.t('projectV2.sweepCode')}
        way={I18n.t('projectV2.noApUsed')}
        onPress={scan}
      />
      <ChooseCard
        picture={<IconTile name="wifipeizhi_new" size={64} round />}
        name={I18n.t('projectV2.connWifiAdd')}
        way={I18n.t('projectV2.includeApUsed')}
        onPress={connect}
      >
        {isIntl ? <Picture source={getImage('ovraNetwork')} style={{ width: 132 }} /> : null}
      </ChooseCard>
    </ChooseSheet>
  );
}
