import { useFocusEffect } from "expo-router";
import { useCallback, useState, useSyncExternalStore } from "react";
import { registerSessionDiskCache } from "#client/session/session.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { createStore, type Store } from "#shared/state/store.ts";
import { type Action, useAction } from "../hooks/use-action.ts";

interface Form<Fields> {
  fields: Fields;
  isSaving: boolean;
}

interface FormOptions<Fields> {
  /** Each save makes something new, so that the next form can be filled in during it. */
  makesNew?: boolean;
  /** What a form that was refused begins with. */
  resume?: (left: Fields) => Fields;
}

/** Forms that are being saved, and those that were refused after their person had left. */
const leftForms = new Map<string, unknown>();
registerSessionDiskCache(() => leftForms.clear());

/**
 * A form with a "Save", whose person may leave before the server has answered: what they typed is
 * there when they come back, unless it has been stored. `name` tells the forms of a space apart.
 */
export function useSavedForm<Fields extends object>(
  name: string,
  fresh: Fields,
  { makesNew = false, resume = (left) => left }: FormOptions<Fields> = {},
) {
  const action = useAction();
  const [key] = useState(() => keyOf(name));
  const [form] = useState(() => {
    const left = leftForm<Fields>(key);
    const isLeftSaving = left?.read().isSaving ?? false;
    if (left && isLeftSaving && !makesNew) return left;
    const fields = left && !isLeftSaving ? resume(left.read().fields) : fresh;
    return createStore({ fields, isSaving: false });
  });
  const { fields, isSaving } = useSyncExternalStore(form.subscribe, form.read);

  // Whoever sees the form again can decide about it, so it isn't kept for yet another visit.
  useFocusEffect(
    useCallback(() => {
      if (!isSaving && !leftForm(key)?.read().isSaving) leftForms.delete(key);
    }, [key, isSaving]),
  );

  async function keepDuring(work: () => Promise<unknown>) {
    leftForms.set(key, form);
    form.set({ ...form.read(), isSaving: true });
    try {
      await work();
      if (leftForms.get(key) === form) leftForms.delete(key);
    } finally {
      form.set({ ...form.read(), isSaving: false });
    }
  }

  return {
    ...action,
    fields,
    /** The form of this moment, for work that outlasts a drawing. */
    read: form.read,
    change: (changes: Partial<Fields>) =>
      form.set({ ...form.read(), fields: { ...form.read().fields, ...changes } }),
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
export const keepLeftForm = (name: string, fields: object): void =>
  void leftForms.set(keyOf(name), createStore({ fields, isSaving: false }));

/** For the next visit to it. */
// oxlint-disable-next-line typescript/no-unnecessary-type-parameters -- whoever names it knows its type
export function takeLeftForm<Fields>(name: string): Fields | undefined {
  const left = leftForm<Fields>(keyOf(name));
  leftForms.delete(keyOf(name));
  return left?.read().fields;
}

const keyOf = (name: string) => `${selectedSpaceId()} ${name}`;

const leftForm = <Fields>(key: string) =>
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- the same key, the same kind of form
  leftForms.get(key) as Store<Form<Fields>> | undefined;
