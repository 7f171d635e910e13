/*
 * Checks that the hook only reads the shared query cache: a fetch made outside it reaches the
 * mounted component, and clearing the session token takes the data away again.
 */
import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { clearSessionToken } from "#client/session/session.ts";
import { fetchFresh, queryClient, rpcQuery } from "#client/stores/queries.ts";
import { person, serviceForEachTest } from "#tests/service.ts";
import { useRpcQuery } from "./use-rpc-query.ts";

serviceForEachTest();

test("a screen shows what anyone has fetched, until the session ends", async () => {
  const { result } = renderHook(() => useRpcQuery("me"));
  // Mounting starts no request, since the hook's query is disabled.
  expect(queryClient.isFetching()).toBe(0);
  await fetchFresh(queryClient, rpcQuery("me"));
  await waitFor(() => expect(result.current.data?.email).toBe(person.email));
  await act(clearSessionToken);
  expect(result.current.data).toBeUndefined();
});
