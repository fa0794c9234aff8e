/*
 * Remembers how long a returning player was away and offers the gift for it until it is collected.
 * OnLogin measures the absence and stores it in LapserState; FindGift turns the stored days into a
 * gift for the login answer, for the message on arrival and for the collecting route. Collecting
 * sets the days back to 0, which ends all three.
 */
namespace Duzu.Backend.Inbox;

public sealed class LapserState : PlayerState
{
    /// <summary>The days of an absence for which something waits; 0 when nothing does.</summary>
    public int afterDays;
}

/// <summary>Welcomes players who come back after days: a message tells them of a gift, and lets them collect it.</summary>
public sealed class LapserFeature : Feature
{
    private sealed record Return(int AfterDays, Reward Gift);
    private sealed record Rules(Return[] Returns);

    private readonly PlayerStates states_;
    private readonly Grants grants_;
    private readonly Content<Rules> rules_;

    public LapserFeature(PlayerStates states, Grants grants, Routers routers, ContentFiles content)
    {
        (states_, grants_, rules_) = (states, grants, content.Open<Rules>("lapsers"));
        routers.Arrived += pid =>
        {
            if (FindGift(pid) is { } found)
                routers.Tell(pid, new PushMessage
                {
                    name = $"back {ServerTime.Now:yyyy-MM-dd}",
                    data = { [PushKeys.Type] = PushNotifType.PUSH_NOTIF_TEXT_PROMO, [PushKeys.Param1] = $"day{found.AfterDays}{PushKeys.Lapser}" },
                });
        };
    }

    /// <summary>
    /// Picks the gift with the most days that the absence reaches: with gifts for 3, 7 and 14 days,
    /// 10 days away bring the one for 7. Null when nothing waits or no gift is that low.
    /// </summary>
    private Return? FindGift(string pid) =>
        states_.Read<LapserState>(pid).afterDays is > 0 and var days
            ? rules_.Always.Returns.Where(back => back.AfterDays <= days).MaxBy(back => back.AfterDays)
            : null;

    public override void Map(Routes routes) => routes.Change("/user/collectLapserNotifReward", call =>
    {
        if (FindGift(call.Pid) is not { } found) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        var state = states_.Read<LapserState>(call.Pid);
        // With the days at 0, a second call finds no gift and is refused.
        state.afterDays = 0;
        states_.Save(state);
        grants_.Give(call, "came back", found.Gift);
        return new LapserRewardClaimResponse();
    });

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        // Somebody who has never logged in counts as 0 days away. Part days are cut off, so 2.9
        // days are 2. LastLogin must still hold the previous login here.
        var away = call.Player.LastLogin == 0 ? 0 : (int)(ServerTime.Now - DateTimeOffset.FromUnixTimeSeconds(call.Player.LastLogin)).TotalDays;
        if (rules_.Always.Returns.Any(back => away >= back.AfterDays))
        {
            var state = states_.Read<LapserState>(call.Pid);
            // A shorter absence doesn't lessen a gift that still waits: 14 stored and 3 days away
            // stay 14.
            state.afterDays = Math.Max(state.afterDays, away);
            states_.Save(state);
        }
        // Stands outside the condition, so that an uncollected gift is told again at later logins.
        if (FindGift(call.Pid) is { } found) user["lapserNotifReward"] = Records.ToNode(Describe(found.Gift.ToNode()));
    }

    /// <summary>
    /// The answer has room for one chest and one item of each kind, so the first of each is taken.
    /// </summary>
    private static UserReward Describe(JSONNode gift)
    {
        string Thing(string kind) => gift["assets"]["reward"][kind]["id"][0].Text;
        return new()
        {
            Coin = gift["coins"].Long, Cash = gift["cash"].Long, ChestType = gift["chests"]["reward"].Entries.Select(chest => chest.Key).FirstOrDefault(""),
            DiceId = Thing("dice"), FrameId = Thing("frame"), PawnId = Thing("pawn"), EmojiPackId = Thing("emojiPack"), BoardId = Thing("board"),
        };
    }
}
