import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { getImage } from '../picture/getImage';
import { Picture } from '../picture/Picture';
import { IconTile } from '../screen/IconTile';
import { ChooseCard, type ChooseProps, ChooseSheet } from './ChooseSheet';

/** The earlier form of `ChooseProjectMethod`. */
export const ChooseProjectMethodOld = ({ isOpen, onClosed, _tabCreateOrScan }: ChooseProps) => (
  <ChooseSheet isOpen={isOpen} onClosed={onClosed} title={I18n.t('projectV2.pleaseSelectAddWay')} minHeight={300}>
    <ChooseCard
      picture={<IconTile name="saoma" size={56} round />}
      name={I18n.t('projectV2.sweepCode')}
      way={I18n.t('projectV2.noApUsed')}
      onPress={() => _tabCreateOrScan?.('scan')}
    />
    <ChooseCard
      picture={<IconTile name="wifipeizhi_new" size={56} round />}
      name={I18n.t('projectV2.connWifiAdd')}
      way={I18n.t('projectV2.includeApUsed')}
      onPress={() => _tabCreateOrScan?.('create')}
    >
      {Constant.isIntlVersion() ? <Picture source={getImage('ovraNetwork')} style={{ width: 96 }} /> : null}
    </ChooseCard>
  </ChooseSheet>
);
