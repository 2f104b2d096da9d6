import { trainerConfiguration } from '../../trainer/store/configuration.ts';

/** The help site's article on a topic; without one, its first page. */
export const helpAddress = (topic = ''): string => `${trainerConfiguration.BASE_URL}/help/${topic}`;
