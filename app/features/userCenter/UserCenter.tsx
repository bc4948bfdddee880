import { useState } from 'react';
import { useSelector } from 'react-redux';
import { PopUp } from '#/components/overlay/PopUp';
import { Constant } from '#/core/constants/Constant';
import { CSE, Provider, Sale } from '#/core/helpers/roles';
import { navigate } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { ActivateAccountModal, getUserAccountInfo } from '#/features/account';
import {
  CompanyEntryCard,
  getProviderMember,
  getTeamMemberSelf,
  hasCompanyRole,
  useMembership,
} from '#/features/company';
import { getOwner } from '#/model/store/ownership';
import { gethomeData } from '#/services/cloud/homeContent';
import { CompanyPage } from './CompanyPage';
import { CompanyPageIntl } from './CompanyPageIntl';
import { MenuCards } from './MenuCards';
import { menuOf, menuOfIntl, type UserCenterMenuEntry } from './menu';
import { runMenuEntry } from './menuActions';
import { PointsRow } from './PointsRow';
import { UserCenterBanner } from './UserCenterBanner';
import { UserCenterFrame } from './UserCenterFrame';
import { UserInfoHeader } from './UserInfoHeader';
import { useLogin } from './useLogin';

/** Returns whether the user sees his company, or can create one. Members without a role don't see it. */
const useCompanyEntry = () => {
  const membership = useMembership();
  const login = useLogin();
  return !!login && (!membership.teamMember?.teamId || hasCompanyRole(membership));
};

/**
 * Shows the tab "Me" of the Chinese edition: the user, his points, banners and the menu. Distributors also get a page
 * for their company. To set up a remote network, the menu first asks for its address.
 */
function DomesticUserCenter() {
  const t = I18n.t;
  const login = useLogin();
  const displayBeta = useSelector(({ app }: StoreState) => !!app.displayBeta);
  const { team } = useMembership();
  const showsCompany = useCompanyEntry();
  const [showPopUp, setShowPopUp] = useState(false);
  const onEntry = (entry: UserCenterMenuEntry) =>
    entry.key === 'remoteCreateNet' ? setShowPopUp(true) : runMenuEntry(entry);
  return (
    <>
      <UserCenterFrame
        firstPage={1}
        company={[Provider, Sale].includes(team?.teamType ?? '') ? <CompanyPage /> : undefined}
        personal={
          <>
            <UserInfoHeader />
            {showsCompany ? <CompanyEntryCard /> : null}
            {login ? <PointsRow /> : null}
            <UserCenterBanner />
            <MenuCards menus={menuOf(displayBeta)} onPress={onEntry} />
          </>
        }
      />
      <PopUp
        visible={showPopUp}
        isTextInput
        headTitle={t('common.remoteDeviceIp')}
        placeholder={t('common.remoteDeviceIpPlaceholder')}
        calcelText={t('common.cancel')}
        sureText={t('common.confirm')}
        backdropPressToClose
        onClosed={() => setShowPopUp(false)}
        isCancelCallBack={() => setShowPopUp(false)}
        isSureCallBack={(text = '') => {
          setShowPopUp(false);
          // Without an address, the wizard's first page asks for it.
          navigate('PrePareNetTunnel', { mainDeviceIp: text.trim() });
        }}
      />
    </>
  );
}

/** Renews what the page shows of the user. */
const reload = () => {
  void Promise.all([getTeamMemberSelf(), getUserAccountInfo(), gethomeData().then(getProviderMember)]);
};

/**
 * Shows the tab "Me" of the international edition: the user, a warning if his account isn't activated, and a menu.
 * Members of partner companies can turn to a second page, about their company. Without a login, the menu leads to it.
 */
function IntlUserCenter() {
  const login = useLogin();
  const membership = useMembership();
  const showsCompany = useCompanyEntry();
  const [activateModalVisible, setActivateModalVisible] = useState(false);
  /** After a login has expired, its user can still open the settings, where he signs out. */
  const mayOpen = ({ key }: UserCenterMenuEntry) => login || (key === 'set' && getOwner());
  const onEntry = (entry: UserCenterMenuEntry) =>
    mayOpen(entry) ? runMenuEntry(entry) : navigate('Login', { reload });
  const isPartner = [Provider, Sale, CSE].includes(membership.team?.teamType ?? '');
  return (
    <>
      <UserCenterFrame
        firstPage={0}
        company={isPartner ? <CompanyPageIntl reload={reload} /> : undefined}
        personal={
          <>
            <UserInfoHeader
              isActivate={login ? login.isActivate : true}
              expiredTime={login?.expiredTime}
              onPressActivate={() => setActivateModalVisible(true)}
            />
            {showsCompany ? <CompanyEntryCard /> : null}
            <MenuCards menus={menuOfIntl(hasCompanyRole(membership))} onPress={onEntry} />
          </>
        }
      />
      <ActivateAccountModal visible={activateModalVisible} onClose={() => setActivateModalVisible(false)} />
    </>
  );
}

/** The tab "Me". */
export default function UserCenter() {
  return Constant.isIntlVersion() ? <IntlUserCenter /> : <DomesticUserCenter />;
}
