import { StyleSheet, Text, View } from 'react-native';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { isLookOnly } from '../shared/LookOnly';
import { AppLimitItem } from './AppLimitItem';
import { appGroups } from './appGroups';
import { allowApps, filterWebsites } from './changeGuard';
import { isAllAllow } from './guarded';

type Props = NetworkTarget & { guardData: AclStaInfo };

/**
 * Shows a tile for each kind of application, with a switch that is on while the client may use them. The last tile
 * switches the client's website filter, and a press on it opens the list of websites. All tiles are disabled while all
 * limits are lifted, or if the user may only look.
 */
export function AppLimitGrid({ network, fromNimbo, guardData }: Props) {
  const t = I18n.t;
  const { urlFbtEnable = false, appFbtList = [], urlFbtList = [] } = guardData.guardInfo?.auditPolicy ?? {};
  const commonProps = { network, disabled: isAllAllow(guardData) || isLookOnly(network) };
  const filterNote = () => {
    if (urlFbtList.length) return t('guardKid.websitesBlocked', { count: urlFbtList.length });
    return t(urlFbtEnable ? 'guardKid.allowed' : 'guardKid.filterOff');
  };
  return (
    <View style={styles.section}>
      <Text role="heading" style={styles.title}>
        {t('guardKid.apps')}
      </Text>
      <View style={styles.grid}>
        {appGroups.map(({ key, name, icon }) => {
          const isOpen = !appFbtList.includes(key);
          return (
            <AppLimitItem
              key={`${guardData.mac} ${key}`}
              {...{ ...commonProps, icon, isOpen }}
              name={t(name)}
              subTips={t(isOpen ? 'guardKid.allowed' : 'guardKid.blocked')}
              onItemOpen={(isOn) => allowApps(network, guardData, key, isOn)}
            />
          );
        })}
        <AppLimitItem
          key={guardData.mac}
          {...commonProps}
          icon="web"
          isOpen={urlFbtEnable}
          name={t('guardKid.websiteFilter')}
          subTips={filterNote()}
          onItemOpen={(isOn) => filterWebsites(network, guardData, isOn)}
          onPress={() => navigate('WebsiteIntercept', { network, fromNimbo, mac: guardData.mac })}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: space.s },
  title: { ...type.label, color: Colors.text2, marginLeft: space.xs },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: space.m },
});
