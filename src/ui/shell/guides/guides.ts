export interface LocalGuide {
  id: string;
  steps: {
    /** The `data-pendo-id` of the control that the step is about. */
    anchor: string;
    title: string;
    text: string;
  }[];
}

/** The tours that the application brings itself; titles and texts are keys. */
export const localGuides: LocalGuide[] = [
  {
    id: 'first-test',
    steps: [
      {
        anchor: 'trainer-zero-state-illustration',
        title: 'guide.first.steps.title',
        text: 'guide.first.steps.text',
      },
      { anchor: 'trainer-record-button', title: 'guide.first.record.title', text: 'guide.first.record.text' },
      { anchor: 'trainer-save-test-button', title: 'guide.first.save.title', text: 'guide.first.save.text' },
    ],
  },
];
