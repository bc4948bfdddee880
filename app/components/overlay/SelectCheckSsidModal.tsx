import { I18n } from '#/core/text/I18n';
import { PopUp } from './PopUp';

type Props = {
  visible: boolean;
  ssidName?: string;
  /** Names `ssidName`, not just any Wi-Fi of the network. */
  isCertainSsid?: boolean;
  system?: string;
  onConfirm?: (answer: true) => void;
  onCancel?: () => void;
};

/** Asks the user to put the phone on a Wi-Fi. */
export const SelectCheckSsidModal = ({ visible, ssidName = '', isCertainSsid, system, onConfirm, onCancel }: Props) => (
  <PopUp
    visible={visible}
    headTitle={isCertainSsid ? I18n.t('components.joinWifi', { name: ssidName }) : I18n.t('components.joinNetworkWifi')}
    showText={I18n.t(system === 'ios' ? 'components.joinWifiIos' : 'components.joinWifiAndroid')}
    sureText={I18n.t('components.goAndJoin')}
    calcelText={I18n.t('common.cancel')}
    isSureCallBack={() => onConfirm?.(true)}
    isCancelCallBack={() => onCancel?.()}
  />
);
