import { type ReactNode, useState } from 'react';
import { Row } from '#/components/screen/Row';
import { I18n } from '#/core/text/I18n';
import { isOwnRow } from '../records';

const FIRST = 5;
const MORE = 50;

/** The first rows of a list, and all that the user has added; the others come when they are asked for. */
export function ShortList<T extends { addingMode?: string }>({
  rows,
  children,
}: {
  rows: T[];
  children: (row: T) => ReactNode;
}) {
  const [count, setCount] = useState(FIRST);
  const shown = rows.filter((row, at) => at < count || isOwnRow(row));
  const rest = rows.length - shown.length;
  return (
    <>
      {shown.map(children)}
      {rest > 0 ? (
        <Row
          title={I18n.t('deliveryReport.showMore', { count: rest })}
          icon="xia"
          arrow={false}
          onPress={() => setCount(count + MORE)}
        />
      ) : null}
    </>
  );
}
