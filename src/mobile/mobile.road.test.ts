/*
 * Plays a person who trains, saves, reopens and replays tests on the sample phones, and checks
 * what the trainer then shows. A fresh walk is started before each test and ended after it, and
 * the helpers read it from a shared variable. Most tests go through startOnPhone, which leads from
 * the login to a running device; the one about a failing start calls the mobile trainer directly.
 * Steps are compared as the sentences shown in the trainer, with an outcome such as “ | Passed”
 * behind them once they have run. Much is polled, because device, trainer and store catch up at
 * their own pace.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type OwnWalk, startOwnWalk } from '../../test/own-walk.ts';
import { leaveOutPausesBetweenSteps } from '../../test/without-pauses.ts';
import { openEmailInTab } from '../trainer/store/actions/emails.ts';
import { driverOf, openDevice } from './testing/device.ts';

/**
 * Replaced before each test, so the helpers below are functions that look it up when called; a
 * value taken at load time would be undefined.
 */
let walk: OwnWalk;

beforeEach(async () => {
  leaveOutPausesBetweenSteps();
  walk = await startOwnWalk();
});
afterEach(() => walk.end());

const takeDevice = () => openDevice(walk);
const getCurrentDriver = () => driverOf(walk);

/**
 * Needs a walk in which nobody has logged in yet, and returns the handles of the opened device.
 * The argument is the option value in the device list, so 'sample-phone-ios' leads to the iOS
 * phone by the same path.
 */
async function startOnPhone(device = 'sample-phone') {
  const { webApplication, app } = walk;
  await webApplication.press('Log in');
  await app.clickInBrowser('/identity/authorize', 'button[value=allow]');
  await webApplication.press('New test');
  await app.person.click('//label[contains(., "Mobile app")]', webApplication.page);
  await webApplication.says('Sample phone');
  await app.person.click('//input[@name="name"]', webApplication.page);
  await webApplication.type('Send an invoice');
  // Setting the value by script fires no event, so the change is announced by hand. It bubbles to
  // reach listeners that sit further up than the list itself.
  const choose = `(() => {
    const list = document.querySelector('select[name=device]');
    list.value = '${device}';
    list.dispatchEvent(new Event('change', { bubbles: true }));
  })()`;
  await webApplication.page.run(choose);
  await webApplication.press('Start the device');
  return takeDevice();
}

/**
 * Cuts from the first “ | ” on: “Hide keyboard | Passed” becomes “Hide keyboard”, and a failure
 * loses its message too. A step without an outcome stays as it is.
 */
const withoutOutcome = (step: string): string => step.replace(/ \| .*/, '');

test('a test is trained on the sample phone, saved, opened again and played', async () => {
  const { webApplication, app } = walk;
  const { trainer, tap, type, swipeUp, pick, isFree, addWait, driver } = await startOnPhone();
  await trainer.endsWith('Launch and initialize app session');
  await tap('Email');
  await trainer.endsWith('Tap on the element with text “Email”');
  await type('ada@example.test');
  await trainer.endsWith('Enter text “ada@example.test” in the element with text “Email”');
  await tap('Password');
  await trainer.endsWith('Tap on the element with text “Password”');
  // The typed text must not show up in the step: for this field, and for the PIN further down, the
  // sentence only says that a password is entered.
  await type('secret');
  await trainer.endsWith('Enter password in the element with text “Password”');
  await tap('Log in');
  await trainer.endsWith('Tap on the element with text “Log in”');
  await swipeUp();
  await trainer.endsWith('Scroll down on the device screen');
  await tap('New invoice');
  await trainer.endsWith('Tap on the element with text “New invoice”');
  // Each sentence is awaited before the next action, so that the steps are recorded in the order
  // in which they are done.
  for (const [field, text, sentence] of [
    ['Customer', 'Night Owl Cinema', 'Enter text “Night Owl Cinema” in the element with text “Customer”'],
    ['Amount', '75', 'Enter text “75” in the element with text “Amount”'],
    ['PIN', '1234', 'Enter password in the element with text “PIN”'],
  ] as const) {
    await tap(field);
    await trainer.endsWith(`Tap on the element with text “${field}”`);
    await type(text);
    await trainer.endsWith(sentence);
  }
  await isFree();
  // The keyboard is known from the store, which may learn of it later than the step appears;
  // hiding it makes sense only once it is shown.
  await expect.poll(() => app.store.getState().training.mobile.keyboard.isShown).toBe(true);
  await trainer.press('Hide keyboard');
  await trainer.endsWith('Hide keyboard if present');
  await tap('Save');
  await trainer.endsWith('Tap on the element with text “Save”');

  // A wait added this way is run at once, so its step already has an outcome, unlike the taps and
  // texts recorded before it.
  await addWait('New invoice');
  await trainer.endsWith('Assert presence of the element with text “New invoice” | Passed');
  await isFree();
  await trainer.press('Assert');
  await trainer.says('Select an element');
  await pick('Night Owl Cinema');
  await trainer.says('Comparison');
  await trainer.press('OK');
  const last = 'Assert presence of the element with text “Night Owl Cinema”';
  await trainer.endsWith(`${last} | Passed`);
  // At this point the two assertions carry “ | Passed” and the other steps carry nothing. Cutting
  // the outcomes first gives plain sentences to compare with the saved test, and lets the next
  // line add exactly one outcome to each.
  const recorded = (await trainer.steps()).map(withoutOutcome);
  const passed = recorded.map(step => `${step} | Passed`);
  await trainer.press('Play again from the start');
  await expect.poll(trainer.steps).toEqual(passed);
  await trainer.press('Save');
  await trainer.says('All changes saved');
  await trainer.press('Close');
  // A refused connection is the proof that the driver has ended with the window. The rejection is
  // turned into text so that the poll can compare it; as long as the driver still answers, the
  // poll goes on.
  await expect.poll(() => driver.takeScreenshot().catch(String)).toContain('ECONNREFUSED');

  await expect.poll(webApplication.steps).toEqual(recorded);
  await webApplication.press('Edit in the trainer');
  // The first window is closed and its driver gone, so new handles are needed for the reopened
  // test.
  const nextDay = await takeDevice();
  await nextDay.trainer.endsWith(last);
  // The whole list is expected to pass, so playing from the cursor has to cover the test from its
  // first step here.
  await nextDay.trainer.press('Play from the cursor');
  await expect.poll(nextDay.trainer.steps).toEqual(passed);

  // The device goes away in the middle.
  const { api } = app.getCurrentApiClient();
  // The session is ended through the service and not through the trainer, which therefore has to
  // notice by itself that the device is gone.
  const { sessionId } = app.store.getState().training.mobile;
  await api.mobileTrainingSessions.terminateMobileTrainingSession(sessionId!, {
    termination_reason: 'session_expired',
  });
  await nextDay.trainer.says('The device does not answer');
  // Losing the device must not cost any steps. Outcomes are cut because only the sentences matter
  // here.
  expect((await nextDay.trainer.steps()).map(withoutOutcome)).toEqual(recorded);
  await nextDay.trainer.press('Start the device again');
  const { trainer: sameTrainer } = await takeDevice();
  await sameTrainer.press('Play again from the start');
  await expect.poll(sameTrainer.steps).toEqual(passed);
});

// Two long presses are recorded on different rows, and “Delete” only in the dialog for Linden
// School. Played out of order, the steps meet a similar dialog and a shortened list, and must fail
// instead of acting on the wrong invoice.
test('nobody else is meant in a list that has changed, nor in a dialog about somebody else', async () => {
  const { trainer, tap, type, hold, isFree, driver } = await startOnPhone();
  await tap('Email');
  await type('ada@example.test');
  await tap('Password');
  await type('secret');
  await tap('Log in');
  await trainer.endsWith('Tap on the element with text “Log in”');
  // Resolves to the sentence of the recorded step, which later serves to find that step in the
  // trainer. The wait for the sentence is handed to hold as a callback instead of following it.
  const isHeld = (name: string) => {
    const step = `Perform long press on the element with text “${name}”`;
    return hold(name, () => trainer.endsWith(step)).then(() => step);
  };
  const rowOfOther = await isHeld('North Garden');
  await tap('Cancel');
  const rowOfOne = await isHeld('Linden School');
  const deletion = 'Tap on the element with text “Delete”';
  // This really deletes Linden School from the list, on which the last part of the test relies.
  await tap('Delete');
  await trainer.endsWith(rowOfOne, deletion);

  await isFree();
  // Opens the dialog about North Garden on the device, so that the recorded “Delete” now finds a
  // button with the same text in the wrong surroundings.
  await trainer.choose('Play this step', rowOfOther);
  await expect.poll(trainer.steps).toContain(`${rowOfOther} | Passed`);
  await isFree();
  await trainer.choose('Play this step', deletion);
  // The message names the near match together with the text beside it, which is what tells the two
  // buttons apart.
  const other = 'the element with text “Delete” beside “Delete the invoice of North Garden?”';
  const missing = `Could not find the element with text “Delete” on the screen. The most similar element is ${other}.`;
  await trainer.endsWith(rowOfOne, `${deletion} | Failed | ${missing}`);
  // The dialog still being open shows that the button was not pressed.
  expect(await driver.getPageSource()).toContain('Delete the invoice of North Garden?');

  await tap('Cancel');
  await isFree();
  // The row was deleted while recording. The long press must fail, and the missing dialog shows
  // that it did not land on a neighbouring row instead.
  await trainer.choose('Play this step', rowOfOne);
  const gone = 'Could not find the element with text “Linden School” on the screen.';
  await expect.poll(trainer.steps).toContain(`${rowOfOne} | Failed | ${gone}`);
  expect(await driver.getPageSource()).not.toContain('Delete the invoice');
});

test('a page inside the app is used like the app, and steps are added and changed in forms', async () => {
  const { trainer, tap, type, pick, isFree, addWait } = await startOnPhone();
  for (const [field, text] of [
    ['Email', 'ada@example.test'],
    ['Password', 'secret'],
  ] as const) {
    await tap(field);
    await trainer.endsWith(`Tap on the element with text “${field}”`);
    await type(text);
  }
  await tap('Log in');
  await trainer.endsWith('Tap on the element with text “Log in”');

  // A step added through the form is run when it is confirmed and so ends in “ | Passed”, while a
  // tap made on the device itself is recorded without an outcome.
  await isFree();
  await trainer.press('Add step');
  await trainer.pick('Tap');
  await trainer.says('Click the element on the device');
  await trainer.says('Select an element');
  await pick('Terms');
  await trainer.says('Select another');
  await trainer.press('OK');
  await trainer.endsWith('Tap on the element with description “Terms” | Passed');

  // The login screen has been left, so the element of this earlier step can't be shown and the
  // trainer has to say so.
  await trainer.choose('Show element on the device', 'Tap on the element with text “Log in”');
  await trainer.says('The element with text “Log in” is not on the screen now.');

  // Inside the page, elements are named by their kind, as in “the “Send” button” or “the <p>
  // element”, where the app's own ones above are named by text or description.
  await tap('Send');
  await trainer.endsWith('Tap on the “Send” button');
  await isFree();
  await trainer.press('Assert');
  await trainer.says('Select an element');
  await pick('Please write a question first.');
  await trainer.says('Comparison');
  await trainer.press('OK');
  const checked = 'Assert presence of the <p> element with text “Please write a question first.” | Passed';
  await trainer.endsWith(checked);

  await isFree();
  await trainer.press('Add step');
  await trainer.pick('Send files');
  await trainer.press('Files of the workspace');
  // The workspace files open in a window of their own, so the choice is made there and the
  // sentence is then awaited back in the trainer.
  const uploads = await walk.window('Uploaded files');
  await uploads.person.click('//tbody//tr[contains(., "price-list.csv")]//input', uploads.page);
  await uploads.press('Use 1 file');
  const sent = 'Push the file “price-list.csv” to the test device at path “/sdcard/Download/price-list.csv”';
  await trainer.says(sent);
  await trainer.press('OK');
  await trainer.endsWith(`${sent} | Passed`);

  // Takes the third step: the first is the launch, the second the tap on “Email”, the third the
  // text entered there.
  const [, , entered] = (await trainer.steps()).map(withoutOutcome);
  await trainer.choose('Edit', entered!);
  await trainer.says('Text field');
  // Selects the old address, so that typing replaces it instead of adding to it.
  await trainer.key('Control+a');
  await trainer.type('grace@example.test');
  await trainer.press('OK');
  // Only the name in the sentence may change. The step is compared uncut, so it must also have no
  // outcome after the edit.
  await expect.poll(async () => (await trainer.steps())[2]).toBe(entered!.replace('ada', 'grace'));

  await addWait('Send');
  await trainer.endsWith('Assert presence of the “Send” button | Passed');
});

test('a mail is opened in the browser of the device, also when the test is played', async () => {
  const { trainer, driver } = await startOnPhone();
  // Dispatches the action for opening a mail directly, with a descriptor that finds it by subject
  // and recipient; the subject comes back in the recorded sentence.
  const open = (url: string) => {
    const emailSelector = { subject: 'Invoice 1001', to_received: 'sample@mail.example.test' };
    const flowItem = {
      ...{ action: 'record', listener: 'open-email', url },
      findDescriptor: { type: 'email', emailSelector },
    };
    return walk.app.store.dispatch(openEmailInTab({ flowItem, isMobile: true }) as never);
  };
  // The mail page is fetched from the port of the walk's own service, under a local host name for
  // mail.
  const { port } = new URL(walk.service.addresses.api);
  await open(`http://mail.localhost:${port}/sample-mail-2.html`);
  await trainer.says('with the exact subject of “Invoice 1001”');
  const opened = (await trainer.steps()).at(-1)!;

  // Reads the address bar of the device's browser. While it is not on the screen the result is
  // undefined, which fails the comparison and lets the poll try again.
  const address = async () =>
    (await driver.findElement('id', 'com.example.browser:id/address'))?.getAttribute('text');
  await expect.poll(address).toContain('sample-mail-2');
  await trainer.press('Play again from the start');
  await trainer.endsWith(`${opened} | Passed`);
  await expect.poll(address).toContain('sample-mail-2');

  // This page can't be shown, so the trainer must report that nothing was recorded.
  await open('http://mail.localhost:1/');
  await trainer.says("The last step could not be recorded: The sample phone can't show");
});

// The steps here name elements by name or label where the Android tests have text, so the
// sentences differ although the actions are much the same.
test('a test is trained and played on iOS, which measures and names in its own way', async () => {
  const { trainer, tap, type, swipeUp, isFree } = await startOnPhone('sample-phone-ios');
  for (const [field, text] of [
    ['email', 'ada@example.test'],
    ['password', 'secret'],
  ] as const) {
    await tap(field);
    await trainer.endsWith(`Tap on the element with name “${field}”`);
    await type(text);
  }
  // The password field was used last, so the keyboard must be marked as secure. Only the listed
  // fields are compared; others may be present.
  await expect
    .poll(() => walk.app.store.getState().training.mobile.keyboard)
    .toMatchObject({
      isSecure: true,
      bounds: { y: 498, width: 360 },
    });
  await tap('Log in');
  await trainer.endsWith('Tap on the element with label “Log in”');
  await swipeUp();
  await trainer.endsWith('Scroll down on the device screen');
  // The phone starts upright, so the first press must give landscape and the second must bring it
  // back.
  for (const orientation of ['landscape', 'portrait']) {
    await isFree();
    await trainer.press('Rotate');
    await trainer.endsWith(`Set orientation of device to ${orientation}`);
    // Everything around the screen moves with it.
    const turned = `(({ width, height }) => width > height === ${orientation === 'landscape'})(
      document.querySelector('[data-testid=device-screen]').getBoundingClientRect())`;
    // The comparison is read as (width > height) === true for landscape and === false for
    // portrait. A screen of 360 by 800 gives false and so satisfies portrait only. It is awaited
    // because the layout may turn later than the step appears.
    await trainer.person.until(turned, trainer.page);
  }
  await tap('Terms');
  await trainer.endsWith('Tap on the element with label “Terms”');
  await tap('Send');
  await trainer.endsWith('Tap on the “Send” button');
  await isFree();
  await trainer.press('Home');
  await trainer.endsWith('Navigate home');
  await isFree();
  const recorded = await trainer.steps();
  await trainer.press('Play again from the start');
  await trainer.endsWith(...recorded.map(step => `${step} | Passed`));
});

test('a device that does not start is told of in words, and nothing of the session is left', async () => {
  const { app } = walk;
  // Replaced so that no real dialog blocks the test, and so that its calls can be counted.
  const message = vi.spyOn(app.desktop, 'errorBox').mockImplementation(() => {});
  const payload = {
    organizationId: 'sample-workspace',
    testType: 'mobile',
    testName: 'Notes',
    url: '',
  } as const;
  const device = { platform: 'android', mobileDeviceConfiguration: { id: 'sample-phone' } };
  await walk.webApplication.press('Log in');
  await app.clickInBrowser('/identity/authorize', 'button[value=allow]');
  await walk.webApplication.says('Tests');
  const { api } = app.getCurrentApiClient();
  const { id } = await api.mobileAppFiles.createMobileAppFile({
    workspace_id: 'sample-workspace',
    name: 'Notes',
  });
  // The start does not reject when the device fails: the error is told in a box and the promise
  // still resolves, so the checks can follow directly.
  await app.surroundings().mobile!.startSession('new', { ...payload, ...device, mobileAppFileId: id! });
  expect(message.mock.calls).toEqual([
    ['The training session could not be started', expect.stringContaining('runs its own sample app only')],
  ]);
  expect(app.sessions.getTrainingWindow()).toBeUndefined();
  const { mobile_training_sessions } =
    await api.mobileTrainingSessions.queryMobileTrainingSessions('sample-workspace');
  // The service did open a session before the start failed. Exactly one must be listed, and it
  // must be terminated.
  expect(mobile_training_sessions).toMatchObject([{ status: 'terminated' }]);

  // Steps that were never saved can still be edited and saved.
  const { JourneyFlows } = await import('../model/steps/index.ts');
  const journey = { autoLogin: false, flows: [], journeyFlows: [], mobile_platform: 'android' };
  // The name differs from “Notes” in the payload, so finding “Left” in the store proves that the
  // unsaved test was loaded.
  const test = { flowSteps: new JourneyFlows(), nextStepIndex: [0], sessionName: 'Left' };
  const left = { unsaved: { session: { id: 'left', journey }, test } };
  const place = { workspaceId: 'sample-workspace', branchName: 'master', quickEditMode: false };
  await app.surroundings().mobile!.startCloudTrainingNewMobileTest({
    ...payload,
    ...device,
    ...place,
    ...left,
    mobileAppFileId: id!,
  });
  const { recordingState, training } = app.store.getState();
  // The box has appeared a second time, so the device failed again; yet the unsaved test is in the
  // store and, unlike before, a training window is open for it.
  expect([message.mock.calls.length, recordingState.present.sessionName]).toEqual([2, 'Left']);
  expect(training.trainingSession).toMatchObject({ type: 'mobile', editInApp: true });
  expect(app.sessions.getTrainingWindow()).toBeDefined();
});

test('who leaves the application in the middle of a session leaves no device behind', async () => {
  const { app } = walk;
  await startOnPhone();
  // Taken while the session runs, because the same driver is asked again after the windows are
  // gone.
  const driver = getCurrentDriver();
  for (const window of app.desktop.allWindows()) window.destroy();
  await expect.poll(() => driver.takeScreenshot().catch(String)).toContain('ECONNREFUSED');
});
