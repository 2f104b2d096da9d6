/*
 * Asks whether a downloaded PDF should be tested, and turns the answer into one dispatched action.
 * In an incognito context the question is replaced by a warning with a link to the documentation,
 * and the only answer left is to skip.
 */
import { skipPdfTesting, startPdfTestingPopup } from '../../../trainer/store/actions/pdf-testing.ts';
import { CoreTrainerApis } from '../../../trainer/store/apis/standalone-app-apis.ts';
import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { Icon } from '../../kit/icon.tsx';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { HelpDocsLink } from '../forms/help-docs-link.tsx';
import { MessageScreen } from '../forms/message-screen.tsx';

/** The test browser has downloaded a PDF: is what it says part of the test? */
export default function PdfTestingPrompt() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  // Shared by the "no" of the question and the OK of the warning, so both leave the same way.
  const skip = () => dispatch(skipPdfTesting());
  // Read from the API object and not through a selector, so a change of it does not render this
  // screen again by itself.
  if (CoreTrainerApis.extension.inIncognitoContext) {
    return (
      <MessageScreen
        picture={<Icon name="warning" size="lg" ariaLabel="" />}
        buttons={<PrimaryButton label={text('common:button.ok')} onClick={skip} />}
      >
        <p>{text('pdf.prompt.incognito')}</p>
        <p>
          {text('pdf.prompt.incognito.advice')}{' '}
          <HelpDocsLink slug="training-tests-in-an-incognito-window">
            {text('pdf.prompt.incognito.documentation')}
          </HelpDocsLink>
          .
        </p>
      </MessageScreen>
    );
  }
  return (
    <MessageScreen
      buttons={
        <>
          <SecondaryButton label={text('pdf.prompt.no')} onClick={skip} />
          <PrimaryButton label={text('pdf.prompt.yes')} onClick={() => dispatch(startPdfTestingPopup())} />
        </>
      }
    >
      <p>{text('pdf.prompt')}</p>
    </MessageScreen>
  );
}
