import { Button } from '#/components/kit/Button';
import { Row } from '#/components/screen/Row';
import { Employee } from '#/core/helpers/roles';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useMembership } from '../membership';
import type { StaffMember } from '../teamCalls';
import { Person } from './Person';
import { personOf } from './staff';

type Props = {
  item: StaffMember;
  /** The row doesn't open the member, but has a button to hand the company over to him. */
  isRemove?: boolean;
  onItemPressed: () => void;
};

/**
 * Shows a member of the company in a list. A press opens the member's page, unless the user is an employee. With
 * `isRemove`, there is a button instead, with which the owner hands the company over to the member.
 */
export function StaffRow({ item, isRemove = false, onItemPressed }: Props) {
  const { teamMember } = useMembership();
  const person = personOf(item);
  const opens = !isRemove && teamMember?.teamRole !== Employee;
  return (
    <Row
      title={<Person {...person} size={isRemove ? 44 : 60} />}
      control={
        isRemove ? (
          <Button
            size="small"
            accessibilityLabel={labelled(person.name, I18n.t('staffCompany.removeHe'))}
            onPress={onItemPressed}
          >
            {I18n.t('staffCompany.removeHe')}
          </Button>
        ) : undefined
      }
      onPress={opens ? onItemPressed : undefined}
    />
  );
}
