import { oc } from "@orpc/contract";
import { PaymentWalletStatusSchema } from "../account/wallet.ts";

export const paymentWallet = {
  status: oc.output(PaymentWalletStatusSchema),
  connect: oc.output(PaymentWalletStatusSchema),
  disconnect: oc.output(PaymentWalletStatusSchema),
};
