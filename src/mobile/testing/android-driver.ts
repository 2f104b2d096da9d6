import { FakeDriver } from '@appium/fake-driver';

const app = 'com.example.orders';
const answers: Record<string, unknown> = {
  'mobile: isKeyboardShown': false,
  'mobile: getCurrentPackage': app,
  'mobile: terminateApp': true,
  'mobile: activateApp': null,
};

/** For the automation server: answers as the one for Android does, on a screen that is described in a file. */
export class AndroidDriver extends FakeDriver {
  override async createSession(...given: Parameters<FakeDriver['createSession']>) {
    const [id, capabilities] = await super.createSession(...given);
    return [id, Object.assign(capabilities, { appPackage: app })] as [string, typeof capabilities];
  }

  override execute = async (script: string) => {
    if (!(script in answers)) throw new Error(`Unknown command ${script}`);
    return answers[script] as never;
  };
}
