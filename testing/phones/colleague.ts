/*
 * Plays one more worker in the same gym, calling the server's interface directly instead of
 * through a phone. The caller starts it once and then asks for one numbered piece of work at a
 * time; a random draw decides between recording a visit, checking one out, changing a phone number
 * and archiving a member. Errors from the work are swallowed, so the caller learns nothing of a
 * failed step. The keys of attempted visits stay readable, so that a later comparison can tell
 * them from visits nobody entered.
 */
import type { SeededRandom } from "@/server/calls/seeded-random";
import { type Client, connect } from "@/server/testing/test-server";
import type { GymServer } from "./gym-server";

type Member = { id: string; status: string };
type Visit = { id: string; memberId: string; checkedOutAt: string | null };

/** Works in the same gym without a phone, straight at the server. */
export class Colleague {
  /** Those of the visits that this colleague recorded. */
  readonly requestKeys = new Set<string>();

  private constructor(
    private readonly server: GymServer,
    private readonly api: Client,
    private readonly random: SeededRandom,
  ) {}

  static async begin(server: GymServer, email: string, random: SeededRandom): Promise<Colleague> {
    const [gym] = await server.records<{ id: string }>("gyms");
    return new Colleague(server, connect(server.origin, { cookie: await server.signIn(email), "x-tovrek-business-id": gym!.id }), random);
  }

  /** Does one thing; a fault that was meant for a phone may hit it too. */
  async work(number: number): Promise<void> {
    await this.doSomething(number).catch(() => undefined);
  }

  private async doSomething(number: number): Promise<void> {
    const { random, server, api } = this;
    const members = (await server.records<Member>("members")).filter(({ status }) => status === "active");
    const member = random.pick(members);
    const choice = random.next();
    const requestKey = `colleague-${number}`;
    if (choice < 0.3) {
      // Noted before the request goes out: if the visit is stored but the answer is lost, its key
      // is still known.
      this.requestKeys.add(requestKey);
      const [{ assignmentId: expectedAssignmentId }, branches] = await Promise.all([api.attendanceVisits.context(), api.branches.list()]);
      await api.attendanceVisits.record({ memberId: member.id, branchId: random.pick(branches).id, requestKey, expectedAssignmentId });
    } else if (choice < 0.6) {
      const visit = random.pick((await server.records<Visit>("visits")).filter(({ checkedOutAt }) => checkedOutAt === null));
      if (visit) await api.attendanceVisits.checkOut({ memberId: visit.memberId, visitId: visit.id, requestKey });
    } else if (choice < 0.8) {
      await api.members.update({ memberId: member.id, phone: `+9198${String(number).padStart(8, "0")}` });
    } else if (members.length > 4) {
      // Five active members may become four, but with four or fewer this step does nothing.
      await api.members.archive({ memberId: member.id });
    }
  }
}
