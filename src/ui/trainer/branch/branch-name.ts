import { z } from 'zod';
import { invalid } from '../../kit/form.tsx';

export interface BranchName {
  branchName: string;
}

/** `isFree` says no where there is a branch of that name. */
export const branchNameRules = (isFree: (name: string) => boolean) =>
  z.object({
    branchName: z
      .string()
      .trim()
      .min(1, invalid('required'))
      .refine(isFree, invalid('test:create.branch.error.unique')),
  });
