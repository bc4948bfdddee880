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

/**
 * Lists the organisers whose events the user may see: all partners if he has the right to (`isCseUser`), else the
 * colleagues in his company. A press lists the events.
 */
export default function VADList({ route }: ScreenProps<'VADList'>) {
  const t = I18n.t;
  useHeader({ title: t('Workshop.VADList') });
  const { isCseUser, hasRightsToPublic } = useEventRights(route.params);
  const { teamMember } = useMembership();
  const account = ownAccount();
  const hasNoCompany = useKnowsMembership() && !isCseUser && !teamMember?.teamId;
  const organisers = useRead(['who holds events', account, `${isCseUser}`, `${hasNoCompany}`], async () => {
    if (hasNoCompany) return [];
    return isCseUser ? readPartners() : readColleagues();
  });
  // Without `vadUserInfo`, the user can change the events.
  const open = (organiser: VadUserInfo) =>
    navigate('WorkshopListFromVADList', {
      vadUserInfo: (organiser.vadUserId ?? organiser.phone) === account ? undefined : organiser,
      isCseUser,
      hasRightsToPublic,
    });
  return (
    <SignedInScreen scroll={!organisers.data?.length}>
      <Reading
        query={organisers}
        failure={t('Workshop.partnersNotRead')}
        isEmpty={(list) => !list.length}
        empty={
          <Empty
            icon="mystaff"
            title={t('Common.noData')}
            text={t(hasNoCompany ? 'Workshop.noCompanyNote' : 'Workshop.noPartnersNote')}
            {...(hasNoCompany && {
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
            refreshing={organisers.isRefetching}
            onRefresh={() => void organisers.refetch()}
            renderRow={(organiser) =>
              isCseUser ? (
                <Row
                  title={organiser.vadUserId}
                  note={[organiser.vadCompany, organiser.vadCountry].filter(Boolean).join(' · ')}
                  right={<PartnerType type={organiser.type} />}
                  onPress={() => open(organiser)}
                />
              ) : (
                <Row
                  title={givenName(organiser.fullName) || organiser.phone}
                  note={givenName(organiser.fullName) && organiser.phone}
                  value={_identityName(organiser.teamRole)}
                  onPress={() => open(organiser)}
                />
              )
            }
          />
        )}
      </Reading>
    </SignedInScreen>
  );
}
