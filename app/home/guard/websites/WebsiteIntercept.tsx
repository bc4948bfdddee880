import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWrite } from '#/core/changes/useWrite';
import { sameMac } from '#/core/helpers/mac';
import { clientName } from '#/core/helpers/staInfo';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isLookOnly } from '../../shared/LookOnly';
import { filterWebsites } from '../changeGuard';
import { guardKey, useGuarded } from '../useGuarded';
import { WebsiteRow } from './WebsiteRow';

/**
 * Lists the websites that are blocked for a client. The user can allow them again, add others, or switch the filter off
 * as a whole.
 */
export default function WebsiteIntercept({ route }: ScreenProps<'WebsiteIntercept'>) {
  const t = I18n.t;
  const { network, fromNimbo, mac } = route.params;
  const guardQuery = useGuarded(network);
  const client = guardQuery.data?.staList.find((otherClient) => sameMac(otherClient.mac, mac));
  useHeader({ title: t('guardKid.websiteFilter'), subtitle: client && clientName(client) });
  const switchFilter = useWrite(
    async (isOn: boolean) => client && filterWebsites(network, client, isOn),
    guardKey(network),
  );
  const { urlFbtEnable = false, urlFbtList = [] } = client?.guardInfo?.auditPolicy ?? {};
  return (
    <Screen
      foot={
        <Button
          type="primary"
          disabled={!client || isLookOnly(network)}
          onPress={() => navigate('AddWebsite', { network, fromNimbo, mac })}
        >
          {t('guardKid.addWebsite')}
        </Button>
      }
      {...guardQuery.pull}
    >
      <Reading query={guardQuery} failure={t('guardKid.notRead')}>
        {() =>
          client ? (
            <>
              <Rows note={t('guardKid.filterText')}>
                <SwitchRow
                  title={t('guardKid.blockThese')}
                  value={urlFbtEnable}
                  disabled={isLookOnly(network)}
                  loading={switchFilter.isBusy}
                  onChange={(isOn) => switchFilter.run(isOn)}
                />
              </Rows>
              {urlFbtList.length ? (
                <Rows title={t('guardKid.blockedWebsites')}>
                  {urlFbtList.map((website) => (
                    <WebsiteRow key={website} {...{ network, client, website }} />
                  ))}
                </Rows>
              ) : (
                <Empty icon="web" title={t('guardKid.noWebsite')} text={t('guardKid.noWebsiteText')} />
              )}
            </>
          ) : (
            <Empty icon="devices" title={t('guardKid.notGuarded')} />
          )
        }
      </Reading>
    </Screen>
  );
}
