import { useEffect, useState } from 'react';
import { showMobileScreen } from '../../trainer/store/actions/mobile.ts';
import { useAppDispatch } from '../../ui/shell/store-hooks.ts';
import { MOBILE_SCREENSHOT_UPDATE_MESSAGE } from '../shared/vocabulary.ts';

/** The device's screen, a PNG in base64; empty until the first picture has come. */
export function useDeviceImage(): string {
  const dispatch = useAppDispatch();
  const [image, setImage] = useState('');
  useEffect(() => {
    const stop = window.desktopApi.on(
      MOBILE_SCREENSHOT_UPDATE_MESSAGE,
      ({ base64Screenshot }: { base64Screenshot: string }) => setImage(base64Screenshot),
    );
    // As long as nothing changes there, the device sends nothing.
    void dispatch(showMobileScreen());
    return stop;
  }, [dispatch]);
  return image;
}
