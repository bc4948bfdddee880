/*
 * Shows a row for each Wi-Fi of a network and one for the list that covers the whole network, with
 * a summary of the block or allow list behind each. One read gathers the filters, the Wi-Fis and,
 * through the cloud, the id of the network's template; its result feeds both the summaries and the
 * parameters of the detail page. A press passes on the chosen Wi-Fi, or none for the global list.
 * A pull on the screen runs the whole read again.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { PopUp } from '#/components/overlay/PopUp';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { tones, type } from '#/components/theme';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { filterFor, getAllWirelessStaFilter } from '#/model/clients/staFilter';
import { staFilterKey } from '#/model/readKeys';
import { getWireless } from '#/model/settings/getWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getGroupTemplatesInfo } from '#/services/cloud/configTemplates';
import { callInTenant } from '#/services/cloud/tenants';
import type { Ssid } from '#/services/device/wireless';
import { summaryOf } from './summaryOf';

/**
 * The steps run one after another. Filters and templates report a failure in their result, so it
 * is turned into a thrown error here: the screen then gets the failed state of the query and not a
 * half-filled object.
 */
const readTargets = async (network: NetworkRecord, fromNimbo: boolean) => {
  const filters = await getAllWirelessStaFilter(network, fromNimbo);
  if (!filters.success) throw new Error(filters.msg);
  const templates = fromNimbo
    ? await callInTenant(network, () => getGroupTemplatesInfo(network.nimboGroupId))
    : undefined;
  // On site `templates` is undefined, so the test compares with `false`. Written as
  // `!templates?.success` it would throw on every read there.
  if (templates?.success === false) throw new Error(templates.msg);
  // A missing list, an empty list and an id that is not a number all end as 0, which stands for no
  // template. An id of '37' becomes 37.
  const templateId = Number(templates?.tempList?.[0]?.id) || 0;
  // The cloud keeps the lists of single Wi-Fis in the network's template, which a home may not have.
  const ssidList = fromNimbo && !templateId ? [] : await getWireless(network, fromNimbo);
  return { ...filters, ssidList, templateId };
};

/**
 * Lists the network's Wi-Fis with how many clients each one blocks, or how many it allows. A press opens the list of
 * these clients.
 */
export default function StaBlackWhiteList({ route }: ScreenProps<'StaBlackWhiteList'>) {
  const t = I18n.t;
  const { network, fromNimbo } = route.params;
  const [isHelpOpen, setHelpOpen] = useState(false);
  useHeader({
    title: t('StaBlackWhiteList.title'),
    subtitle: network.networkName,
    right: { label: t('common.help'), icon: 'help-circle', onPress: () => setHelpOpen(true) },
  });
  // The key carries `fromNimbo`, which keeps results of the cloud and of the site apart. The extra
  // part 'targets' does the same for this larger object and the plain filters that `useFilters`
  // reads.
  const query = useRead(staFilterKey(network, `${fromNimbo}`, 'targets'), () => readTargets(network, fromNimbo));
  return (
    <Screen refreshing={query.isRefetching} onRefresh={() => void query.refetch()}>
      <Reading query={query} failure={t('StaBlackWhiteList.notRead')}>
        {({ ssidList, templateId, ...filters }) => {
          // Without an argument this opens the global list: `clickSsid` is undefined and
          // `isGlobal` true. The last row therefore calls it inside an arrow function, as an
          // argument from the press would otherwise be taken for a Wi-Fi.
          const open = (clickSsid?: Ssid) =>
            navigate('StaBlackWhiteDetail', {
              network,
              fromNimbo,
              ssidList,
              templateId,
              clickSsid,
              // The usual limit.
              limit: {},
              isGlobal: !clickSsid,
            });
          return (
            <>
              {ssidList.length ? (
                <Rows title={t('StaBlackWhiteList.baseSsid')}>
                  {ssidList.map((ssid) => (
                    <Row
                      key={ssid.wlanId ?? ssid.ssidName}
                      icon="wifi"
                      title={ssid.ssidName}
                      // `undefined` would give the list for all Wi-Fis.
                      note={summaryOf(filterFor(filters, ssid.wlanId ?? ''))}
                      onPress={() => open(ssid)}
                    />
                  ))}
                </Rows>
              ) : null}
              <Rows title={t('StaBlackWhiteList.baseGlobal')}>
                <Row
                  icon="access-point"
                  title={t('StaBlackWhiteList.globalSet')}
                  note={summaryOf(filterFor(filters))}
                  onPress={() => open()}
                />
              </Rows>
            </>
          );
        }}
      </Reading>
      <PopUp
        visible={isHelpOpen}
        iconName="help-circle"
        iconColor={tones.primary.text}
        headTitle={t('StaBlackWhiteList.helpTitle')}
        showText={t('StaBlackWhiteList.helpText')}
        conetntComponent={<Text style={styles.rule}>{t('StaBlackWhiteList.helpRule')}</Text>}
        sureText={t('common.gotit')}
        isSureCallBack={() => setHelpOpen(false)}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({ rule: { ...type.text, color: tones.warning.text, textAlign: 'center' } });
