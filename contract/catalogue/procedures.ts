import type { AnyContractProcedure, InferSchemaInput, InferSchemaOutput } from "@orpc/contract";
import type { appContract } from "./app-contract.ts";

type NamesIn<Tree> = {
  [Key in keyof Tree & string]: Tree[Key] extends AnyContractProcedure
    ? Key
    : `${Key}/${NamesIn<Tree[Key]>}`;
}[keyof Tree & string];

/** "threads/send" and all the others. */
export type ProcedureName = NamesIn<typeof appContract>;

type At<Tree, Name extends string> = Name extends `${infer Group}/${infer Rest}`
  ? Group extends keyof Tree
    ? At<Tree[Group], Rest>
    : never
  : Name extends keyof Tree
    ? Tree[Name]
    : never;

type Schemas<Name extends string> =
  At<typeof appContract, Name> extends infer Procedure extends AnyContractProcedure
    ? Procedure["~orpc"]
    : never;

/** `unknown` for a name that is known only at run time. */
export type ProcedureInput<Name extends string> = string extends Name
  ? unknown
  : InferSchemaInput<Schemas<Name>["inputSchema"]>;

export type ProcedureOutput<Name extends string> = string extends Name
  ? unknown
  : InferSchemaOutput<Schemas<Name>["outputSchema"]>;
