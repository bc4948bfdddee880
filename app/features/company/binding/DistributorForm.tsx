/*
 * Takes the user through two choices that depend on each other, and then sends the request.
 * `DistributorForm` holds the company and the contact, while the two fields read their own lists,
 * show them in a search sheet and hand the chosen row back. A new company clears the contact, and
 * without a contact there is no send button. After a successful request a toast appears and the
 * page goes back; after a failure the form stays, with the fault below the card.
 */
import { useEffect, useState } from 'react';
import { Text } from 'react-native';
import { useSelector } from 'react-redux';
import { FormInputWrap } from '#/components/form/FormInputWrap';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { usePages } from '#/core/usePages';
import { _identityName } from '../roleLabels';
import type { CompanyRow, StaffMember } from '../teamCalls';
import { distributorsOf, staffOf } from './distributors';
import { nameOf, providerRequest, sendRequest } from './relations';
import { SearchSheet } from './SearchSheet';

type Props = { route: { key: string }; onShown: (isShown: boolean) => void };

/**
 * A form on which the user chooses a distributor and a contact there, and asks the contact to look after him. `onShown`
 * gets whether the form is on the screen.
 */
export function DistributorForm({ route, onShown }: Props) {
  const t = I18n.t;
  const [company, setCompany] = useState<CompanyRow>();
  const [contact, setContact] = useState<StaffMember>();
  // The clean-up reports that the form has gone. As `onShown` is a dependency, the caller should
  // pass a stable function: a new one on each render would report false and then true each time.
  useEffect(() => {
    onShown(true);
    return () => onShown(false);
  }, [onShown]);
  const [fault, setFault] = useState<string>();
  // Only the contact's phone number goes into the request, not the company or the rest of the row.
  const request = useWrite(
    ({ phone }: StaffMember) => sendRequest(providerRequest, phone),
    [providerRequest.key],
    () => {
      toast.showCenterTips(t('userBind.bindSuccessTip'), 3000);
      back(route);
    },
    { setFault },
  );
  /** The contact whom the user asked last. `fault` is about that request. */
  const [askedContact, setAskedContact] = useState<StaffMember>();
  // Remembers the contact before the request starts, so that a fault can be tied to him. If the
  // request to A fails and the user then chooses B, `contact` is no longer `askedContact` and the
  // notice disappears. The comparison is by object, not by `userId`.
  const send = (chosenMember: StaffMember) => {
    trackEvent(eventRecords.evBindApply);
    setAskedContact(chosenMember);
    request.run(chosenMember);
  };
  return (
    <Screen
      isLocked={request.isBusy}
      foot={
        contact ? (
          <Button type="primary" loading={request.isBusy} onPress={() => send(contact)}>
            {t(request.isBusy ? 'userBind.sending' : 'userBind.send')}
          </Button>
        ) : undefined
      }
    >
      <Card>
        <CompanyField
          company={company}
          onChoose={(chosenCompany) => {
            setCompany(chosenCompany);
            // A contact belongs to one company, so he must not outlast a change of it; choosing
            // the same company again clears him too. For the same reason `ContactField` has the
            // company's id as its key: another company mounts a new field, with its sheet closed.
            setContact(undefined);
          }}
        />
        {company ? (
          <ContactField key={company.id} company={company} contact={contact} onChoose={setContact} />
        ) : (
          <FormInputWrap
            headTitle={t('userBind.serviceProvider')}
            placeholder={t('staffCompany.selectVAD')}
            isTouchClick
            touchCliciCallBack={() => toast.showCenterTips(t('staffCompany.selectCompanyFirst'), 2000)}
          />
        )}
        <Text style={type.note}>{t('staffCompany.installSuccessTips')}</Text>
      </Card>
      {fault && contact === askedContact ? <Notice tone="danger" text={fault} /> : null}
    </Screen>
  );
}

type CompanyProps = { company?: CompanyRow; onChoose: (company: CompanyRow) => void };

/** A field that opens a list of the distributors in the user's country, from which he chooses one. */
function CompanyField({ company, onChoose }: CompanyProps) {
  const t = I18n.t;
  const [isOpen, setOpen] = useState(false);
  // This is a function from a search text to the arguments of `usePages`. The field calls it with
  // an empty text, and the sheet gets the function itself for its searches.
  const distributors = distributorsOf(useSelector(({ app }: StoreState) => app.nimboAuth?.account ?? ''));
  const { data, error } = usePages(...distributors(''));
  // True only for a list that was read and has no rows: while `data` is undefined, the comparison
  // is false. The sheet therefore stays shut when there is nothing to choose, but can be opened
  // while the list loads or after a failed read.
  const isNone = data?.length === 0;
  // An error counts only as long as no rows are there. If a later read fails, the rows already
  // shown stay usable and the field gives no message.
  const notRead = error && !data ? t('staffCompany.companiesNotRead') : undefined;
  return (
    <>
      <FormInputWrap
        headTitle={t('staffCompany.companyTitle')}
        placeholder={t('staffCompany.selectCompany')}
        isTouchClick
        textValue={company?.teamName}
        touchCliciCallBack={() => !isNone && setOpen(true)}
        errorMsg={isNone ? t('staffCompany.noVAD') : notRead}
      />
      <SearchSheet
        isOpen={isOpen}
        title={t('staffCompany.selectCompany')}
        list={distributors}
        onClosed={() => setOpen(false)}
        renderRow={(row) => (
          <Row
            title={row.teamName}
            value={row.providerLevel === 'One' ? 'VAD' : 'Sub-D'}
            chosen={row.id === company?.id}
            onPress={() => {
              setOpen(false);
              onChoose(row);
            }}
          />
        )}
      />
    </>
  );
}

type ContactProps = { company: CompanyRow; contact?: StaffMember; onChoose: (contact: StaffMember) => void };

/** A field that opens a list of the people who work for a distributor, from which the user chooses one. */
function ContactField({ company, contact, onChoose }: ContactProps) {
  const t = I18n.t;
  const [isOpen, setOpen] = useState(false);
  // The id cannot change during the life of this field, because the parent's key mounts a new one
  // for each company. The hooks below thus stay with one staff list.
  const staff = staffOf(company.id);
  const { data, error } = usePages(...staff(''));
  const isNone = data?.length === 0;
  // Not used when the list is known to be empty, as `errorMsg` tests `isNone` first.
  const notRead = error && !data ? t('staffCompany.getTeamStaffFail') : undefined;
  return (
    <>
      <FormInputWrap
        headTitle={t('userBind.serviceProvider')}
        placeholder={t('staffCompany.selectVAD')}
        isTouchClick
        textValue={contact?.phone}
        touchCliciCallBack={() => !isNone && setOpen(true)}
        errorMsg={isNone ? t('staffCompany.noVADPerson') : notRead}
      />
      <SearchSheet
        isOpen={isOpen}
        title={t('staffCompany.selectVAD')}
        list={staff}
        onClosed={() => setOpen(false)}
        renderRow={(row) => (
          <Row
            title={row.phone}
            note={[nameOf(row.fullName), _identityName(row.teamRole)].filter(Boolean).join(' · ')}
            chosen={row.userId === contact?.userId}
            onPress={() => {
              // The field closes its own sheet, and the parent only receives the row. The mark in
              // the list compares `userId`, so it stays right even if a later read delivers new
              // objects for the same people.
              setOpen(false);
              onChoose(row);
            }}
          />
        )}
      />
    </>
  );
}
