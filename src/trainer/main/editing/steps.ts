import { RollbarUtil, VariableType } from '../../../model/page/index.ts';
import { SendHttpRequestStep, type StepIndex } from '../../../model/steps/index.ts';
