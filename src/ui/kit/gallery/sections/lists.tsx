/*
 * Shows one list of names as expandable cards and again as plain rows, with a table of cities
 * between them. Both draggable lists read the same state and report their moves to the same
 * function, so a drag or a deletion in one shows in the other. The names serve as React keys and
 * as drag ids, so they have to be distinct.
 */
import { useState } from 'react';
import { DataTable } from '../../data-table.tsx';
import { DraggableList, DraggableListItem } from '../../draggable-list.tsx';
import { ExpandableCard } from '../../expandable-card.tsx';
import { reorderList } from '../../reorder-list.ts';
import { useCheckboxTableSelection } from '../../use-checkbox-table-selection.ts';
import { Sample } from '../gallery.tsx';

export default function Lists() {
  const [items, setItems] = useState(['status', 'body.total', 'content-type']);
  // One name, not a flag per card: opening a card closes the one before it, and undefined means
  // that all are closed.
  const [expanded, setExpanded] = useState<string | undefined>('status');
  const move = (from: number, to: number) => setItems(reorderList(items, from, to));
  return (
    <>
      <Sample title="Cards">
        <div style={{ width: 320 }}>
          <DraggableList length={items.length} onMove={move}>
            {items.map((item, index) => (
              <ExpandableCard
                key={item}
                label={item}
                valueId={item}
                valueIndex={index}
                expanded={item === expanded}
                setExpanded={open => setExpanded(open ? item : undefined)}
                handleDelete={() => setItems(items.filter(other => other !== item))}
                renderTitle={handle => <strong {...handle}>{item}</strong>}
              >
                {item === expanded && <p style={{ padding: 12 }}>equals 200</p>}
              </ExpandableCard>
            ))}
          </DraggableList>
        </div>
      </Sample>
      <Sample title="Table">
        <CityTable />
      </Sample>
      <Sample title="Rows">
        <DraggableList length={items.length} onMove={move}>
          {items.map((item, index) => (
            <DraggableListItem key={item} draggableId={item} index={index}>
              <div style={{ padding: 8 }}>{item}</div>
            </DraggableListItem>
          ))}
        </DraggableList>
      </Sample>
    </>
  );
}

const cities = ['Kyoto', 'Nara', 'Osaka', 'Kobe', 'Otsu', 'Tsu', 'Gifu', 'Nagoya'].map(name => ({ name }));

/**
 * Eight cities at five a page give a page of five and one of three. The selection's keyField and
 * the table's keyOf both have to yield the name, or the preselected Nara would match no row.
 */
function CityTable() {
  const selection = useCheckboxTableSelection({ keyField: 'name', initialSelectedKeys: ['Nara'] });
  return (
    <div style={{ width: 460 }}>
      <DataTable
        resizable
        ariaLabel="Cities"
        rows={cities}
        keyOf={({ name }) => name}
        columns={[
          { key: 'place', label: 'Place', render: (_, at) => at + 1 },
          { key: 'name', label: 'City', render: ({ name }) => name },
        ]}
        defaultPageSize={5}
        selection={selection}
      />
    </div>
  );
}
