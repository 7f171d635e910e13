/*
 * Ends calls in a thread and manages the connections to voice providers, from connecting one to
 * choosing its voice and speech model. Connections are looked up by context, scope and provider,
 * and a change saves a copy with the new field. Preparing speech and starting a stream depend on
 * that state and on the kind of server. The threads key also occurs in threadProcedures, so a
 * shallow merge of the two results would lose one of them.
 */
import { ORPCError } from "@orpc/server";
import { toUtterances } from "#shared/voice/utterances.ts";
import { notFound, ok, type Procedures, type Service, threadFor } from "../context.ts";
import { endCall } from "../voice/calls.ts";
import { voiceCatalog, voices } from "../voice/providers.ts";
import { VOICE_STREAM_PATH } from "../voice/stream.ts";

export function voice(service: Service) {
  const { threads, voiceProviders: providers, voiceStreams, managed } = service;

  return {
    threads: {
      endCall({ input, context }) {
        // Calls the imported function, not itself: a method in an object literal doesn't bind its
        // own name.
        endCall(threads, threadFor(service, context, input), input.callId);
        return ok;
      },
    },
    voice: {
      catalog: () => voiceCatalog,
      status: ({ input, context }) => providers.status(context, input?.scope),
      credentials: ({ input, context }) => providers.list(context, input?.scope),
      // Without a connection in this scope the list is empty, which is not an error.
      voices: ({ input, context }) =>
        providers.find(context, input.scope, input.provider) ? voices : [],
      connect({ input, context }) {
        const { provider, speechModel = "", baseUrl = "", ttsModel = "", sttModel = "" } = input;
        // Whether a provider transcribes is taken from the catalogue and not from the client. A
        // provider that isn't listed there stops the request before anything is saved.
        const { transcribe } =
          voiceCatalog.find(({ id }) => id === provider) ?? notFound("This provider");
        // The first voice stands in when none was chosen, so the list of voices must not be empty.
        const voiceId = input.voiceId ?? voices[0]!.id;
        const settings = {
          provider,
          transcribe,
          voiceId,
          speechModel,
          endpoint: baseUrl,
          ttsModel,
          sttModel,
        };
        return providers.connect(context, input.scope, input.apiKey, settings);
      },
      disconnect({ input, context }) {
        const connection = providers.find(context, "account", input.provider);
        // Disconnecting a provider that isn't connected counts as done.
        if (connection) providers.remove(connection);
        return ok;
      },
      setVoice({ input: { scope, provider, voiceId }, context }) {
        const connection = providers.find(context, scope, provider) ?? notFound("This connection");
        // Choosing a voice goes through saveAsDefault, whereas a new speech model below is merely
        // saved.
        providers.saveAsDefault({ ...connection, voiceId });
        return providers.status(context, scope);
      },
      setSpeechModel({ input: { scope, provider, speechModel }, context }) {
        const connection = providers.find(context, scope, provider) ?? notFound("This connection");
        return providers.save({ ...connection, speechModel });
      },
      prepare({ input, context }) {
        const { ready } = providers.status(context, input.scope);
        // As long as no provider is ready, the text isn't split and the list stays empty.
        return { ready, utterances: ready ? toUtterances(input.text) : [] };
      },
      startStream({ input, context }) {
        if (!managed)
          throw new ORPCError("FORBIDDEN", { message: "This server has no realtime calls." });
        // Called only for its check, so that no ticket is made for a thread this person can't
        // reach.
        threadFor(service, context, input);
        return { ticket: voiceStreams.newTicket(), path: VOICE_STREAM_PATH };
      },
    },
  } satisfies Procedures;
}
