import { Component, type ErrorInfo, type ReactNode } from 'react';
import { RollbarUtil } from '../../../model/page/index.ts';
import { type Dispatch, type Thunk, trackSegmentEvent } from '../../../trainer/store/action.ts';
import { getRootPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { TrainerErrorScreen } from './trainer-error-screen.tsx';

/** By then whatever the escape has changed is there. */
const SECONDS_UNTIL_NEXT_ATTEMPT = 1;

interface TrainerErrorBoundaryProps {
  /** Leads out of what has failed; without it the step list is shown. */
  escapeFunction?: () => void;
  escapeMessage?: string;
  className?: string;
  children?: ReactNode;
}

/** What fails inside takes nothing else down, and has a way out. */
export function TrainerErrorBoundary({ escapeMessage, ...props }: TrainerErrorBoundaryProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  return (
    <Boundary {...props} dispatch={dispatch} escapeMessage={escapeMessage ?? text('trainer.error.escape')} />
  );
}

const reportRenderError =
  (error: unknown, { componentStack }: ErrorInfo): Thunk =>
  dispatch => {
    RollbarUtil.error('The trainer could not be drawn', error, { componentStack });
    dispatch(trackSegmentEvent('Razarevo Trainer Error Shown'));
  };

type BoundaryProps = TrainerErrorBoundaryProps & { dispatch: Dispatch; escapeMessage: string };

class Boundary extends Component<BoundaryProps, { hasFailed: boolean }> {
  override state = { hasFailed: false };
  private timer: ReturnType<typeof setTimeout> | undefined;

  static getDerivedStateFromError = () => ({ hasFailed: true });

  override componentDidCatch(error: unknown, info: ErrorInfo): void {
    this.props.dispatch(reportRenderError(error, info));
  }

  override componentWillUnmount(): void {
    clearTimeout(this.timer);
  }

  private readonly escape = () => {
    const { escapeFunction, dispatch } = this.props;
    if (escapeFunction) escapeFunction();
    else dispatch(trainerNavigation(getRootPath()));
    this.timer = setTimeout(() => this.setState({ hasFailed: false }), SECONDS_UNTIL_NEXT_ATTEMPT * 1000);
  };

  override render() {
    const { className, escapeMessage, children } = this.props;
    if (!this.state.hasFailed) return children;
    return <TrainerErrorScreen {...{ className, escapeMessage }} escapeFunction={this.escape} />;
  }
}
