/*
 * Uses the kit's widgets as a person would, by key, click and pointer, and checks what the page
 * then shows, where the focus is and what the callbacks heard. A test renders a small tree with
 * `show`, finds its controls by label or text, and acts on them. Whatever settles a little later,
 * such as the focus in a menu that opens or a pane that goes away, is awaited with `vi.waitFor`. A
 * check without it has to hold as soon as the key or click before it is done.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { click, control, hover, press } from '../../../test/page/person.ts';
import { show } from '../../../test/page/show.tsx';
import { BaseButton, IconButton, SecondaryButton } from './buttons.tsx';
import { DraggableList, DraggableListItem } from './draggable-list.tsx';
import { DropupAwareDropdown } from './dropdown.tsx';
import { Icon } from './icon.tsx';
import { PairedSubmitButtons } from './paired-submit-buttons.tsx';
import { SlidingPane, SlidingPaneHost } from './sliding-pane.tsx';
import { TabGroup } from './tab-group.tsx';
import { Tip } from './tip.tsx';
import { ToggleSwitch } from './toggles.tsx';

/**
 * Names the focused element by its `aria-label`, or by its text where it has none, so that tests
 * can compare plain words.
 */
const focused = () =>
  document.activeElement?.getAttribute('aria-label') ?? document.activeElement?.textContent;

test('a menu is used by keyboard and gives the focus back', async () => {
  const chosen: string[] = [];
  const item = (key: string, disabled = false) => ({
    key,
    label: key,
    disabled,
    onClick: () => chosen.push(key),
  });
  await show(
    <DropupAwareDropdown
      trainerHeight={9000}
      items={[item('Edit'), item('Play', true), { key: 'line', divider: true }, item('Delete')]}
      toggle={<IconButton iconName="moreVert" label="More" />}
    />,
  );
  (await control('More')).focus();
  await press('Enter');
  await vi.waitFor(() => expect(focused()).toBe('Edit'));
  await press('ArrowDown');
  // One press goes from the first entry to the last: the disabled "Play" and the dividing line are
  // both passed over.
  expect(focused()).toBe('Delete');
  await press('Enter');
  expect(chosen).toEqual(['Delete']);
  // Choosing an entry returns the focus to the toggle, which is why the next Enter can open the
  // menu again.
  expect(focused()).toBe('More');

  await press('Enter');
  await vi.waitFor(() => expect(focused()).toBe('Edit'));
  await press('Escape');
  expect(focused()).toBe('More');
  expect(document.querySelector('[role=menu]')).toBeNull();
});

test('a menu in which nothing can be chosen is closed by keyboard, too', async () => {
  const items = [{ key: 'play', label: 'Play', disabled: true }];
  await show(
    <DropupAwareDropdown
      trainerHeight={9000}
      items={items}
      toggle={<IconButton iconName="moreVert" label="More" />}
    />,
  );
  await click('More');
  // The focus goes to the entry although it is disabled, and Escape is pressed from there.
  await vi.waitFor(() => expect(focused()).toBe('Play'));
  await press('Escape');
  expect(document.querySelector('[role=menu]')).toBeNull();
});

test('a menu low in the trainer window opens upwards', async () => {
  // The padding puts the button at least 300 pixels down in a window said to be 400 high, which
  // leaves at most 100 below its top edge.
  const place = await show(
    <div style={{ paddingTop: 300 }}>
      <DropupAwareDropdown
        trainerHeight={400}
        items={[{ key: 'a', label: 'A' }]}
        toggle={<SecondaryButton label="Low" />}
      />
    </div>,
  );
  await click('Low');
  const entry = await control('A');
  const button = place.querySelector('button')!;
  // Coordinates grow downwards, so an entry whose bottom is less than the button's top lies wholly
  // above it.
  await vi.waitFor(() =>
    expect(entry.getBoundingClientRect().bottom).toBeLessThan(button.getBoundingClientRect().top),
  );
});

test('a pane hands on what its form gives, then closes; a second one takes its place', async () => {
  // Collects what the callbacks get, in order: "cancel" for a cancelled pane, two values for a
  // submitted one.
  const heard: unknown[] = [];
  const slide = (key: string) => ({
    key,
    title: `Pane ${key}`,
    render: (props: any) => (
      <PairedSubmitButtons
        handleCancel={props.onCancel}
        handleSubmit={() => props.onSubmit({ key, was: props.initialValues })}
      />
    ),
  });
  // Does nothing until the host has rendered: `main` receives the trigger then, and puts a
  // function that uses it in this place.
  let open = (_: string) => {};
  await show(
    <SlidingPaneHost
      slides={[slide('a'), slide('b')]}
      main={trigger => {
        open = targetKey =>
          trigger({
            targetKey,
            triggerProps: {
              initialValues: 1,
              onCancel: () => heard.push('cancel'),
              // The second value records whether a dialog is still in the page at the moment of
              // the call. True means that the values are handed on before the pane is gone.
              onSubmit: values => heard.push(values, !!document.querySelector('dialog')),
            },
          });
        return null;
      }}
    />,
  );
  open('a');
  await control('Pane a');
  open('b');
  await control('Pane b');
  // The first pane may still be in the page for a moment after the second has come.
  await vi.waitFor(() => expect(document.querySelectorAll('dialog')).toHaveLength(1));
  await click('OK');
  expect(heard).toEqual([{ key: 'b', was: 1 }, true]);
  await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());

  open('a');
  await click('Close');
  await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
  // Still the two values from the submit: leaving by "Close" has called neither `onCancel` nor
  // `onSubmit`.
  expect(heard).toHaveLength(2);
});

/**
 * The opening button sits inside a `Tip`, so one test can watch both where the focus returns to
 * and whether that brings up the tip.
 */
function PaneWithField() {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Tip text="Opens a pane">
        <button type="button" onClick={() => setOpen(true)}>
          Open
        </button>
      </Tip>
      <SlidingPane open={open} title="Pane" type="bottom" size={50} onClose={() => setOpen(false)}>
        {/* biome-ignore lint/a11y/noAutofocus: this is what it is about */}
        <input aria-label="Name" autoFocus />
      </SlidingPane>
    </>
  );
}

test('a field of a pane can have the keyboard from the start, and the button that opened it has it after', async () => {
  await show(<PaneWithField />);
  await click('Open');
  const field = await control('Name');
  await vi.waitFor(() => expect(document.activeElement).toBe(field));
  await press('Escape');
  await vi.waitFor(() => expect(document.activeElement?.textContent).toBe('Open'));
  // The button got its focus back without Tab, so no tip may open. One opened by keyboard would
  // come after a timeout of 0, and four frames give it time to turn up before the check.
  for (let frame = 0; frame < 4; frame++) await new Promise(requestAnimationFrame);
  expect(document.querySelector('[role=tooltip]')).toBeNull();
});

// A press on a button normally moves the focus, and the field would hear a blur before the click
// arrives. `left` must therefore stay uncalled.
test('"Cancel" does not take the focus out of a field first', async () => {
  const left = vi.fn();
  const cancelled = vi.fn();
  const submitted = vi.fn();
  await show(
    <>
      <input aria-label="Field" onBlur={left} />
      <PairedSubmitButtons disabled handleCancel={cancelled} handleSubmit={submitted} />
    </>,
  );
  await click('Field');
  await click('Cancel');
  expect(cancelled).toHaveBeenCalledOnce();
  expect(left).not.toHaveBeenCalled();
  // `disabled` holds back only the submit; "Cancel" has just worked beside it.
  await click('OK');
  expect(submitted).not.toHaveBeenCalled();
});

test('entries of a list change places by keyboard', async () => {
  const moved = vi.fn();
  await show(
    <DraggableList length={2} onMove={moved}>
      {['a', 'b'].map((name, index) => (
        <DraggableListItem
          key={name}
          draggableId={name}
          index={index}
          renderContent={handle => <strong {...handle}>{name}</strong>}
        />
      ))}
    </DraggableList>,
  );
  (await control('a')).focus();
  // The first entry has no place above it, so nothing is reported.
  await press('Alt+ArrowUp');
  expect(moved).not.toHaveBeenCalled();
  await press('Alt+ArrowDown');
  // The arguments are indexes, from 0 to 1, while the message read out counts from one: place 2 of
  // 2. `moved` changes nothing, so the entries keep their order here.
  expect(moved).toHaveBeenCalledWith(0, 1);
  await vi.waitFor(() => expect(document.body.textContent).toContain('Moved to place 2 of 2'));
});

test('a tip shows for the keyboard and under the pointer, and hides on Escape', async () => {
  const place = await show(
    <>
      <button type="button">Before</button>
      <IconButton iconName="undo" tooltip="Undo the last change" />
      <p>Elsewhere</p>
    </>,
  );
  const button = await control('Undo the last change');
  // The pointer lies where the last test has left it.
  await hover(place.querySelector('p')!);
  const tip = () => document.querySelector('[role=tooltip]');
  // Calling `focus()` would not do, since a `Tip` opens for the keyboard when Tab is released on
  // its control. The first press reaches "Before", the second the button.
  for (let key = 0; key < 2; key++) await press('Tab');
  expect(document.activeElement).toBe(button);
  await vi.waitFor(() => expect(tip()).not.toBeNull());
  await press('Escape');
  expect(tip()).toBeNull();
  // With the focus gone, only the pointer can bring the tip back.
  button.blur();
  await hover(button);
  await vi.waitFor(() => expect(tip()).not.toBeNull());
});

/**
 * Takes itself out of the page when clicked, while the pointer is still on it.
 */
function GoesOnClick() {
  const [isGone, setGone] = useState(false);
  if (isGone) return null;
  return (
    <button type="button" onClick={() => setGone(true)}>
      Wait
    </button>
  );
}

test('a tip shows for a pointer that comes from something that has just been replaced', async () => {
  await show(
    <>
      <GoesOnClick />
      <IconButton iconName="undo" tooltip="Undo the last change" />
    </>,
  );
  await hover(await control('Wait'));
  // A click from script leaves the pointer where it is, so the next move starts from an element
  // that no longer exists.
  (await control('Wait')).click();
  await hover(await control('Undo the last change'));
  await vi.waitFor(() => expect(document.querySelector('[role=tooltip]')).not.toBeNull());
});

test('a tip hides when the pointer leaves a control that was disabled under it', async () => {
  const place = await show(
    <>
      <IconButton iconName="undo" tooltip="Undo the last change" />
      <p>Elsewhere</p>
    </>,
  );
  const button = await control('Undo the last change');
  await hover(button);
  await vi.waitFor(() => expect(document.querySelector('[role=tooltip]')).not.toBeNull());
  // Set on the element itself, past React, so that the button is disabled while its tip is open.
  // The tip then has to notice from the page's pointer events that the pointer has moved off.
  (button as HTMLButtonElement).disabled = true;
  await hover(place.querySelector('p')!);
  await vi.waitFor(() => expect(document.querySelector('[role=tooltip]')).toBeNull());
});

/**
 * Holds the state of a switch and hands out a way to turn it off from outside, as an owner with
 * reasons of its own would.
 */
function Owner({ onReady }: { onReady: (turnOff: () => void) => void }) {
  const [on, setOn] = useState(false);
  onReady(() => setOn(false));
  return <ToggleSwitch ariaLabel="Switch" checked={on} onChange={setOn} />;
}

test('links, unknown icons and what an owner controls', async () => {
  let turnOff = () => {};
  const place = await show(
    <>
      <BaseButton label="Help" linkTo="https://help.example/" externalLink />
      <BaseButton label="Route" linkTo={{ pathname: '/a' }} externalLink />
      <p id="none">
        <Icon name="nobody-drew-this" tooltip="x" />
      </p>
      <Owner onReady={off => (turnOff = off)} />
      <TabGroup headers={['One', { label: 'Two', selected: true }]}>
        <i>1</i>
        <i>2</i>
      </TabGroup>
    </>,
  );
  expect(await control('Help')).toMatchObject({ href: 'https://help.example/', rel: 'noopener noreferrer' });
  // A route given as an object stays in the window, even with `externalLink`.
  expect((await control('Route')).getAttribute('target')).toBeNull();
  // An icon with an unknown name leaves nothing at all, not even an element to carry its tooltip.
  expect(place.querySelector('#none')!.childElementCount).toBe(0);
  // The first `i` in the page is that of the second panel: `selected` has chosen it, and the panel
  // of "One" is not rendered.
  expect(place.querySelector('i')!.textContent).toBe('2');

  const toggle = (await control('Switch')) as HTMLInputElement;
  await click(toggle);
  expect(toggle.checked).toBe(true);
  // The click made `checked` true through the owner; now it goes back to false, and the switch
  // must follow although nobody touched it.
  turnOff();
  await vi.waitFor(() => expect(toggle.checked).toBe(false));
});
