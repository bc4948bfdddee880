import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import { findUpgrade, openLocalUpgrade } from '#/features/upgrade';
import type { NetworkData } from '#/model/create/types';

type Props = { network: NetworkData; ssidName: string; reason: string; onRetry: () => void };

/** Tells that the gateway needs newer firmware to work with the controller beside it, and opens the upgrade. */
export function OutdatedGateway({ network, ssidName, reason, onRetry }: Props) {
  const t = I18n.t;
  const gateway = network.gwLayerDevices?.[0] ?? network.masterList?.[0];
  const upgrade = useWrite(
    async () => {
      const { productClass = '', hardwareVersion, softwareVersion } = gateway ?? {};
      const { target: targetVersion } = await findUpgrade(productClass, hardwareVersion, softwareVersion);
      if (!targetVersion) throw new Error(t('createNet2.noFirmware', { name: productClass }));
      return { network: { ...network, mainSsid: ssidName }, targetVersion, device: gateway, isCreateNet: true };
    },
    [],
    openLocalUpgrade,
  );
  const name = gateway?.productClass ?? t('createNet2.gateway');
  return (
    <Screen
      foot={[
        <Button key="again" onPress={onRetry}>
          {t('createNet2.discoverAgain')}
        </Button>,
        <Button key="upgrade" type="primary" loading={upgrade.isBusy} onPress={() => upgrade.run()}>
          {t('createNet2.gotoUpdate')}
        </Button>,
      ]}
    >
      <Empty
        icon="alert-circle-outline"
        title={t('createNet2.failedToDiscoverDevice')}
        text={[reason, t('createNet2.vuDuxConflictAdvice', { devClass: name })].filter(Boolean).join('\n')}
      />
    </Screen>
  );
}
