import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { _identityName, getTeamList, givenName, useKnowsMembership, useMembership } from '#/features/company';
import { demandList } from '#/services/cloud/cloudCall';
import { getVadUsers, ownAccount } from '../eventCalls';
import { useEventRights } from '../rights';
import type { VadUserInfo } from '../routes';
import { SignedInScreen } from '../SignedInScreen';
import { PartnerType } from './PartnerHead';

/** For the maker's engineers and sales people, who may see the events of all partners. */
const readPartners = async (): Promise<VadUserInfo[]> => demandList((await ensureSuccess(getVadUsers())).data);

/** For other users, who may see the events of their company. */
const readColleagues = async (): Promise<VadUserInfo[]> => {
  const { data = [] } = await ensureSuccess(getTeamList());
  return data.map(({ phone, fullName, teamRole }) => ({ phone, fullName, teamRole }));
};

/** Lists the organisers whose events the user may see. */
export default function VADList({ route }: ScreenProps<'VADList'>) {
  const t = I18n.t;
  useHeader({ title: t('Workshop.VADList') });
  const { isCseUser, hasRightsToPublic } = useEventRights(route.params);
  const { teamMember } = useMembership();
  const account = ownAccount();
  const isAlone = useKnowsMembership() && !isCseUser && !teamMember?.teamId;
  const people = useRead(['who holds events', account, `${isCseUser}`, `${isAlone}`], async () =>
    isAlone ? [] : isCseUser ? readPartners() : readColleagues(),
  );
  // Without `vadUserInfo`, the user can change the events.
  const open = (who: VadUserInfo) =>
    navigate('WorkshopListFromVADList', {
      vadUserInfo: (who.vadUserId ?? who.phone) === account ? undefined : who,
      isCseUser,
      hasRightsToPublic,
    });
  return (
    <SignedInScreen scroll={!people.data?.length}>
      <Reading
        query={people}
        failure={t('Workshop.partnersNotRead')}
        isEmpty={(list) => !list.length}
        empty={
          <Empty
            icon="mystaff"
            title={t('Common.noData')}
            text={t(isAlone ? 'Workshop.noCompanyNote' : 'Workshop.noPartnersNote')}
            {...(isAlone && {
              action: t('staffCompany.userTitle'),
              onAction: () => navigate('UserCenterDetail', { title: '' }),
            })}
          />
        }
      >
        {(list) => (
          <LongRows
            data={list}
            keyExtractor={({ vadUserId, phone }) => vadUserId ?? phone ?? ''}
            refreshing={people.isRefetching}
            onRefresh={() => void people.refetch()}
            renderRow={(who) =>
              isCseUser ? (
                <Row
                  title={who.vadUserId}
                  note={[who.vadCompany, who.vadCountry].filter(Boolean).join(' · ')}
                  right={<PartnerType type={who.type} />}
                  onPress={() => open(who)}
                />
              ) : (
                <Row
                  title={givenName(who.fullName) || who.phone}
                  note={givenName(who.fullName) && who.phone}
                  value={_identityName(who.teamRole)}
                  onPress={() => open(who)}
                />
              )
            }
          />
        )}
      </Reading>
    </SignedInScreen>
  );
}
