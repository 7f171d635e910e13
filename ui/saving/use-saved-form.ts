import { useFocusEffect, useIsFocused } from "expo-router";
import { useCallback, useEffect, useEffectEvent, useState, useSyncExternalStore } from "react";
import { registerSessionDiskCache } from "#client/session/session.ts";
import { useRefusedText } from "#platform/input/use-back-action.ts";
import { createStore, type Store } from "#shared/state/store.ts";
import { onLateEnd } from "../hooks/late-end.ts";
import { type Action, useAction } from "../hooks/use-action.ts";

interface Form<Fields> {
  fields: Fields;
  isSaving: boolean;
  /** The last save has failed, maybe after its person had left. */
  isRefused: boolean;
}

interface FormOptions<Fields> {
  /** Each save makes something new, so that the next form can be filled in during it. */
  makesNew?: boolean;
  /** What a form that was refused begins with. */
  resume?: (left: Fields) => Fields;
}

/**
 * Forms that are being saved, and those that were refused after their person had left, each with its
 * key: two new things of one kind can be on their way at once.
 */
const leftForms = new Map<object, string>();
registerSessionDiskCache(() => leftForms.clear());

/**
 * A form with a "Save", whose person may leave before the server has answered: what they typed is
 * there when they come back, unless it has been stored. `name` tells the forms apart, whatever space
 * is selected by then: for something new in a space it has to hold that space's id.
 */
export function useSavedForm<Fields extends object>(
  name: string,
  fresh: Fields,
  { makesNew = false, resume = (left) => left }: FormOptions<Fields> = {},
) {
  const action = useAction();
  const [key] = useState(name);
  const [{ form, left }] = useState(() => {
    const found = findLeftForm<Fields>(key, makesNew);
    if (found?.read().isSaving) return { form: found, left: found };
    const fields = found ? resume(found.read().fields) : fresh;
    const isRefused = found !== undefined;
    return { form: createStore({ fields, isSaving: false, isRefused }), left: found };
  });
  const { fields, isSaving, isRefused } = useSyncExternalStore(form.subscribe, form.read);
  useRefusedText(useIsFocused() && isRefused);

  // Whoever sees the form again can decide about it, so it isn't kept for yet another visit.
  useFocusEffect(
    useCallback(() => {
      if (isSaving) return;
      leftForms.delete(form);
      if (left) leftForms.delete(left);
    }, [form, left, isSaving]),
  );

  // Whoever has opened the next form meanwhile, and written nothing there, goes on with a refused one.
  const takeRefused = useEffectEvent(() => {
    const refused = findLeftForm<Fields>(key, true);
    if (!refused || form.read().isSaving || !isSame(form.read().fields, fresh)) return;
    leftForms.delete(refused);
    form.set({ ...refused.read(), fields: resume(refused.read().fields) });
  });
  useEffect(() => onLateEnd(() => takeRefused()), []);

  async function keepDuring(work: () => Promise<unknown>) {
    leftForms.set(form, key);
    form.set({ ...form.read(), isSaving: true });
    const { fields: saved } = form.read();
    let hasFailed = true;
    try {
      await work();
      hasFailed = false;
      leftForms.delete(form);
      // The same may have been refused before, or still be on its way.
      for (const other of leftFormsOf<Fields>(key)) {
        if (isSame(other.read().fields, saved)) leftForms.delete(other);
      }
    } finally {
      form.set({ ...form.read(), isSaving: false, isRefused: hasFailed });
    }
  }

  return {
    ...action,
    fields,
    /** The form of this moment, for work that outlasts a drawing. */
    read: form.read,
    change: (changes: Partial<Fields>) =>
      form.set({ ...form.read(), fields: { ...form.read().fields, ...changes } }),
    /** For "Cancel": what is being saved doesn't come back when it is refused. */
    forget: () => void leftForms.delete(form),
    isSaving,
    isBusy: action.isBusy || isSaving,
    save: (work: Parameters<Action["run"]>[0], options?: Parameters<Action["run"]>[1]) =>
      action.run(async (hasFocus) => {
        // An earlier visit may have begun to save the form.
        if (!form.read().isSaving) await keepDuring(() => work(hasFocus));
      }, options),
  };
}

/** For a form that no component holds: call it when a save has failed after its person had left. */
export const keepLeftForm = (key: string, fields: object): void =>
  void leftForms.set(createStore({ fields, isSaving: false, isRefused: true }), key);

/** For the next visit to it. */
// oxlint-disable-next-line typescript/no-unnecessary-type-parameters -- whoever names it knows its type
export function takeLeftForm<Fields>(key: string): Fields | undefined {
  const left = findLeftForm<Fields>(key, true);
  if (left) leftForms.delete(left);
  return left?.read().fields;
}

const findLeftForm = <Fields>(key: string, isRefused: boolean) =>
  leftFormsOf<Fields>(key).find((form) => !(isRefused && form.read().isSaving));

function leftFormsOf<Fields>(key: string) {
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- the same key, the same kind of form
  const forms = [...leftForms] as [Store<Form<Fields>>, string][];
  return forms.filter(([, its]) => its === key).map(([form]) => form);
}

const isSame = (one: object, other: object) => JSON.stringify(one) === JSON.stringify(other);
