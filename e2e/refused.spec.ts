import { FORMS } from '../tools/books-forms.ts';
import { Books } from '../tools/books-keeper.ts';
import { expect, test as base } from './test.ts';

/** The tests of a worker share one browser and one server, so that the app needn't start for each form. */
const test = base.extend<object, { books: Books }>({
  books: [
    async ({ nextServer }, use) => {
      const { address, end } = nextServer();
      const books = await Books.of(new URL(await address).port);
      await use(books);
      await books.close();
      await end();
    },
    { scope: 'worker' },
  ],
});
test.use({ protocol: 'h2' });

for (const form of FORMS)
  test(`${form.name}: it is saved though each look is refused`, async ({ books }) => {
    const wrong = [
      await books.enter({ form, refuses: 403, taps: [{}] }),
      await books.enter({ form, refuses: 500, isSecond: true, taps: [{}] }),
    ];
    expect(wrong.filter(Boolean)).toEqual([]);
    const sent = books.entries.filter((it) => it.form === form);
    expect(sent.map(({ told }) => told)).toEqual(['saved', 'saved']);
  });

for (const form of FORMS)
  for (const list of form.lists ?? [])
    test(`${form.name}: it is saved though ${list} comes late, or not at all`, async ({ books }) => {
      const ways = ['is late', 'is lost', 'is refused'] as const;
      const wrong: (string | undefined)[] = [];
      for (const how of ways) wrong.push(await books.enter({ form, missing: { list, how }, taps: [{}] }));
      expect(wrong.filter(Boolean)).toEqual([]);
      const sent = books.entries.filter((it) => it.form === form).slice(-ways.length);
      expect(sent.map(({ told }) => told)).toEqual(ways.map(() => 'saved'));
    });
