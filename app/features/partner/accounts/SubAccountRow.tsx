import { Row } from '#/components/screen/Row';
import { Employee } from '#/core/helpers/roles';
import { Person, useMembership } from '#/features/company';
import type { SubAccountRecord } from './subAccounts';

type Props = {
  item: SubAccountRecord;
  isRemove?: boolean;
  /** "all": the row can't be opened. */
  type?: 'fromNimbo4' | 'all' | (string & {});
  onItemPressed?: () => void;
};

/** A sub-account, or an applicant. */
export function SubAccountRow({ item, isRemove = false, type: kind, onItemPressed }: Props) {
  const { teamMember } = useMembership();
  const isFixed = kind === 'all';
  return (
    <Row
      title={<Person name={item.subUserId} note={item.subUserName} />}
      arrow={!isFixed && !isRemove && teamMember?.teamRole !== Employee}
      onPress={isFixed ? undefined : onItemPressed}
    />
  );
}
