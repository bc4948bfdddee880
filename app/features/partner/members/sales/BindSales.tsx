/*
 * Shows a partner's contact at the distributor, or lets him pick one and save it. The role decides
 * what appears: an existing contact is only displayed, a user without an application document is
 * sent to the registration form, and the remaining users get the searchable list. Choosing and
 * saving are separate steps, so a press on a row changes nothing on the service until the user
 * confirms. After the save the page closes and a notice follows.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { SignedIn } from '#/components/screen/SignedIn';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { type PartnerRoleInfo, readRole, type VadSale } from '../../accounts/partnerCalls';
import { backTo } from '../backTo';
import { bindSale, findSales, readSales } from './bindSale';

/**
 * Shared by the read in `Contact` and the write in `ChooseSale`; the two must use the same key to
 * refer to the same data.
 */
const SALES_KEY = 'partner sales';

const Company = ({ role }: { role: PartnerRoleInfo }) => (
  <Card title={role.companyName}>
    <Text style={type.text}>{I18n.t('Partner.affiliateVAD')}</Text>
  </Card>
);

type Props = { role: PartnerRoleInfo; sales: VadSale[]; onSaved: () => void };

/**
 * Lists the distributor's sales people, which can be searched. The user chooses one as his contact, and saves the
 * choice.
 */
function ChooseSale({ role, sales, onSaved }: Props) {
  const t = I18n.t;
  const [search, setSearch] = useState('');
  // Decides which of the two views is shown: undefined gives the list, a value gives the
  // confirmation with the save button.
  const [chosenSale, setChosenSale] = useState<VadSale>();
  // `onSaved` leaves the page first, then the notice is shown.
  const write = useWrite(bindSale, [SALES_KEY], () => {
    onSaved();
    tell('Common.Notice', t('Partner.bindVadSaleSuccess'));
  });
  // Filters the sales people already read, so a search sends no request.
  const foundSales = findSales(sales, search);
  if (chosenSale) {
    // While the save runs, the button for changing the choice is disabled, so the person on
    // display stays the one being saved.
    return (
      <Screen
        foot={
          <Button type="primary" loading={write.isBusy} onPress={() => write.run(role, chosenSale)}>
            {t('Common.Save')}
          </Button>
        }
      >
        <Company role={role} />
        <Rows title={t('Partner.saleSearchTitle')} note={t('Partner.bindOnce')}>
          <Row
            title={chosenSale.userName}
            note={chosenSale.userId}
            icon="account"
            control={
              <Button size="small" disabled={write.isBusy} onPress={() => setChosenSale(undefined)}>
                {t('Partner.change')}
              </Button>
            }
          />
        </Rows>
      </Screen>
    );
  }
  // An empty result has two causes with different texts: with sales people present the search
  // found nobody, and without them the distributor has none to offer.
  return (
    <Screen top={<SearchField value={search} onChangeText={setSearch} style={{ paddingVertical: 8 }} />}>
      <Company role={role} />
      {foundSales.length ? (
        <Rows title={t('Partner.saleSearchTitle')} note={t('Partner.saleSearchSubTitle')}>
          {foundSales.map((sale) => (
            <Row
              key={sale.userId}
              title={sale.userName}
              note={sale.userId}
              icon="account"
              onPress={() => {
                setChosenSale(sale);
                // Clears the search along with the choice, so that a user who then wants to change
                // it returns to the whole list and not to the last matches.
                setSearch('');
              }}
            />
          ))}
        </Rows>
      ) : (
        <Empty icon="fangdajing" title={t(sales.length ? 'RegisterIntl.notFound' : 'Partner.noSales')} />
      )}
    </Screen>
  );
}

type ContactProps = { account: string; roleInfo?: PartnerRoleInfo; onSaved: () => void };

/**
 * Shows the partner's contact at the distributor. If he has none yet, he can choose one. A user who is no partner yet
 * can open the form with which he applies for the partner programme.
 */
function Contact({ account, roleInfo, onSaved }: ContactProps) {
  const t = I18n.t;
  // The account in the key keeps the roles and contacts of different accounts apart.
  const query = useRead([SALES_KEY, account], async () => {
    // A role passed by the route saves a request. Otherwise it is read here, and a failure of that
    // read fails the query.
    const role = roleInfo ?? (await readRole());
    // Sales people are read only when they will be shown, that is for a partner with a document
    // and no contact yet. In the other cases the empty list is a filler that the views below don't
    // use.
    return { role, sales: role.documentId && !role.isBindVadSale ? await readSales() : [] };
  });
  return (
    <ReadingScreen query={query} failure={t('Partner.salesFailed')}>
      {({ role, sales }) => {
        // Tested before the document, so a user with a contact sees it whether or not his role has
        // a `documentId`.
        if (role.isBindVadSale) {
          return (
            <Screen>
              <Company role={role} />
              <Rows title={t('Partner.saleSearchTitle')}>
                <Row title={role.vadSaleName} note={role.vadSaleId} icon="account" />
              </Rows>
            </Screen>
          );
        }
        // The registration form is opened without parameters, so it reads any earlier application
        // itself.
        if (!role.documentId) {
          return (
            <Screen>
              <Empty
                icon="mystaff"
                title={t('Partner.notPartner')}
                action={t('Partner.registerTitle')}
                onAction={() => navigate('PartnerRegister')}
              />
            </Screen>
          );
        }
        // Reached only with a document and without a contact, the same condition under which the
        // query has read the sales people.
        return <ChooseSale role={role} sales={sales} onSaved={onSaved} />;
      }}
    </ReadingScreen>
  );
}

/** Shows the partner's contact at the distributor, or chooses one. */
export default function BindSales({ route }: ScreenProps<'BindSales'>) {
  // The route may be opened without parameters; then the role is read by the query, and
  // `routeName` is undefined.
  const { roleInfo, routeName } = route.params ?? {};
  useHeader({ title: I18n.t('Partner.bindSalesTitle'), onBack: backTo(route, routeName) });
  return <SignedIn>{(account) => <Contact {...{ account, roleInfo }} onSaved={() => back(route)} />}</SignedIn>;
}
