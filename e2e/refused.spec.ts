import { FORMS } from '../tools/fuzz-forms.ts';
import { SaveChecker } from '../tools/fuzz-checker.ts';
import { expect, test as base } from './test.ts';

/** The tests of a worker share one browser and one server, so that the app needn't start for each form. */
const test = base.extend<object, { checker: SaveChecker }>({
  checker: [
    async ({ takeNextServer }, use) => {
      const { address, stop } = takeNextServer();
      const checker = await SaveChecker.create(new URL(await address).port);
      await use(checker);
      await checker.close();
      await stop();
    },
    { scope: 'worker' },
  ],
});
test.use({ protocol: 'h2' });

for (const form of FORMS)
  test(`the form "${form.name}" is saved when the server refuses to return the current record`, async ({
    checker,
  }) => {
    const wrong = [
      await checker.runScenario({ form, refusedReadStatus: 403, taps: [{}] }),
      await checker.runScenario({ form, refusedReadStatus: 500, changesAgain: true, taps: [{}] }),
    ];
    expect(wrong.filter(Boolean)).toEqual([]);
    const sent = checker.enteredTexts.filter((it) => it.form === form);
    expect(sent.map(({ reportedOutcome }) => reportedOutcome)).toEqual(['saved', 'saved']);
  });

for (const form of FORMS)
  for (const list of form.listRoutes ?? [])
    test(`the form "${form.name}" is saved when requests to ${list} fail`, async ({ checker }) => {
      const ways = ['is late', 'is lost', 'is refused'] as const;
      const wrong: (string | undefined)[] = [];
      for (const how of ways)
        wrong.push(
          await checker.runScenario({ form, failingListRequest: { route: list, fault: how }, taps: [{}] }),
        );
      expect(wrong.filter(Boolean)).toEqual([]);
      const sent = checker.enteredTexts.filter((it) => it.form === form).slice(-ways.length);
      expect(sent.map(({ reportedOutcome }) => reportedOutcome)).toEqual(ways.map(() => 'saved'));
    });
