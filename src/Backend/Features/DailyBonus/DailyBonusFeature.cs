/*
 * Offers the daily bonus by two routes, which both take it through Give and differ in the shape of
 * their answers. Describe reads the round as Take has left it, so it has to run after Give. The
 * extended login only tells whether a bonus is waiting, and gives nothing.
 */
namespace Duzu.Backend.DailyBonus;

/// <summary>A present once a day: the client asks for it after a login, and at midnight when the game is open.</summary>
public sealed class DailyBonusFeature(DailyBonuses bonuses, Grants grants, Receipts receipts) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Change("/user/grantDailyBonus", call =>
        {
            // Null when there is no bonus today; the answer then still describes the round, with
            // nothing granted.
            var reward = Give(call);
            return new PdbNewGrantFlowResponse { Receipt = receipts.Issue(call.Pid), PDBConfig = Describe(call.Pid, reward) };
        });
        routes.Change("/user/claimbonus", call =>
        {
            // Without a bonus the client learns only how many seconds remain until the next one.
            if (Give(call) is not { } reward) return new ClaimDailyBonusResponse { next_daily_bonus = DailyBonuses.SecondsLeft };
            var now = Describe(call.Pid, reward);
            return new ClaimDailyBonusResponse
            {
                daily_bonus_value = true, next_daily_bonus = now.time_remaining_in_next_collect, rcpt = receipts.Issue(call.Pid),
                bMeta = now.bMeta, progressiveDbData = now.progressiveDbData,
            };
        });
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        answer["pdbGrantEligible"] = bonuses.IsThere(call.Player);
        answer["pdbMeta"] = Records.ToNode(Describe(call.Pid, null));
    }

    /// <summary>Gives today's bonus; null when there is none, or the player has had it.</summary>
    private JSONNode? Give(ApiCall call) => bonuses.IsThere(call.Player) ? grants.Give(call.Pid, "daily bonus", bonuses.Take(call.Pid)) : null;

    /// <summary>
    /// Null for granted means that nothing was given now: the amounts are then 0 and
    /// daily_bonus_granted is false. A bonus without coins or cash also shows 0, but counts as
    /// granted.
    /// </summary>
    private PDBData Describe(string pid, JSONNode? granted)
    {
        var days = bonuses.RoundOf(pid);
        days.reward = granted;
        return new()
        {
            progressiveDbData = days, time_remaining_in_next_collect = (int)DailyBonuses.SecondsLeft, daily_bonus_granted = granted != null,
            bMeta = new() { coins = granted?["coins"].Long ?? 0, gems = granted?["cash"].Long ?? 0 },
        };
    }
}
