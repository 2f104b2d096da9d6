import { expect, test, vi } from 'vitest';
import { click, control } from '../../../../test/page/person.ts';
import { openTrainer } from '../../../../test/page/trainer-window.tsx';
import type { Thunk } from '../../../trainer/store/action.ts';
import {
  addEnterAuthCodeStep,
  editEnterAuthCodeStep,
  recordEnterAuthCode,
} from '../../../trainer/store/actions/auth-codes.ts';
import { answer } from '../../../trainer/store/background-requests.ts';
import { setSelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { updateTrainingSession } from '../../../trainer/store/slices/training.ts';

const element = (tag_name: string) => ({
  findDescriptor: { type: 'find_one', selector: { selector_type: 'element', tag_name, uuid: tag_name } },
});

test('the code goes into the first text field that is picked for it, and into nothing else', async () => {
  const session = { credentials: { type: 'basic_with_totp' as const } };
  const { main, mirror, place } = await openTrainer({ test: [['echo("a")']], session });
  const record = vi.fn();
  answer(
    recordEnterAuthCode,
    (request): Thunk =>
      () =>
        record(request),
  );
  main.dispatch(setSelectionTarget(element('textarea')));
  mirror.dispatch(editEnterAuthCodeStep([0]));
  await vi.waitFor(() => expect(place.textContent).toContain('(TOTP)'));
  main.dispatch(setSelectionTarget(element('h1')));
  await click('Select another element');
  await vi.waitFor(() => expect(place.textContent).toContain('(TOTP)'));
  expect(record).not.toHaveBeenCalled();
  main.dispatch(setSelectionTarget(element('textarea')));
  await control('Add step');
  expect(record.mock.calls).toMatchObject([[{ flowStepIndex: [0], target: element('textarea') }]]);
  expect(mirror.getState().selections.displayingOverlay).toBe(false);
});

test('where the session has no codes, its settings are at hand, and the step goes on with others', async () => {
  const { main, mirror, place } = await openTrainer({ test: [['echo("a")']] });
  mirror.dispatch(addEnterAuthCodeStep(false));
  await click('Session settings');
  await vi.waitFor(() => expect(place.textContent).toContain('Credentials'));
  main.dispatch(updateTrainingSession({ credentials: { type: 'basic_with_totp' } }));
  await vi.waitFor(() => expect(place.textContent).toContain('(TOTP)'));
  expect(main.getState().selections.phase).toBe('selecting');
});
