import type { Slices } from './root-reducer.ts';
import { billing } from './slices/billing.ts';
import { main } from './slices/main.ts';
import { organizations } from './slices/organizations.ts';
import { output } from './slices/output.ts';
import { training } from './slices/training.ts';
import { user } from './slices/user.ts';
import { walkthrough } from './slices/walkthrough.ts';

/** What windows beside the trainer's show. Without the test they need none of the code that knows its steps. */
export const slicesBesideTrainer: Slices = {
  billing,
  main,
  organizations,
  output,
  training,
  user,
  walkthrough,
};
