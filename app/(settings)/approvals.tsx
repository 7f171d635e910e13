import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { ApprovalRules } = await import("#features/account/approvals/approval-rules-screen.tsx");
  return ApprovalRules;
});
