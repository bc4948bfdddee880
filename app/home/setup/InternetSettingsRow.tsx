import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { openInternetSettings } from '../shared/openInternetSettings';

/** Opens the settings of the router's Internet access. */
export const InternetSettingsRow = ({ home }: { home: NetworkRecord }) => (
  <Rows>
    <Row
      icon="hulianwang"
      title={I18n.t('createNet.networkType')}
      note={I18n.t('createNet.lineFromProvider')}
      onPress={() => void openInternetSettings(home)}
    />
  </Rows>
);
