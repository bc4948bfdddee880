import { type ReactNode, useState } from 'react';
import { Row } from '#/components/screen/Row';
import { I18n } from '#/core/text/I18n';
import { isOwnRow } from '../records';

const INITIAL_ROWS = 5;
const ROWS_PER_PRESS = 50;

/** Shows the first rows of a list and all that the user has added. A button shows more. */
export function ShortList<T extends { addingMode?: string }>({
  rows,
  children,
}: {
  rows: T[];
  children: (row: T) => ReactNode;
}) {
  const [count, setCount] = useState(INITIAL_ROWS);
  const shownItems = rows.filter((row, index) => index < count || isOwnRow(row));
  const rest = rows.length - shownItems.length;
  return (
    <>
      {shownItems.map(children)}
      {rest > 0 ? (
        <Row
          title={I18n.t('deliveryReport.showMore', { count: rest })}
          icon="xia"
          arrow={false}
          onPress={() => setCount(count + ROWS_PER_PRESS)}
        />
      ) : null}
    </>
  );
}
