namespace Duzu;

// What tiers bring, and how it's collected: each track by itself, one tier after the other.
public sealed partial class TokkaraPassController
{
    private const string RewardCollect = "/user/tokkarapass/rewardCollect";

    private static readonly SEASONREWARDS[] tracks_ = Enum.GetValues<SEASONREWARDS>();
    private readonly OneAtATime collecting_ = new();

    public TokkaraPassReward? RewardOf(SEASONREWARDS track, int tier) => FindReward(TokkaraPassData?.tiers.GetValueOrDefault(tier)?.Of(track));
    public TokkaraPassReward? LuckyReward => FindReward(TokkaraPassData?.luckyDrop?.config.rewards);
    private TokkaraPassReward? FindReward(int[]? ids) => ids is [var id, ..] ? rewards_.GetValueOrDefault(id) : null;

    /// <summary>The number of rewards that the player can take now.</summary>
    public int ReadyCount =>
        TokkaraPassData is { } season
            ? tracks_.Sum(track => Enumerable.Range(1, season.CurrentMilestone).Count(tier => season.IsReady(track, tier)))
                + (season.luckyDrop?.ClaimableRewardCount ?? 0)
            : 0;

    /// <summary>The first tier at which the player has still to collect something on one of their tracks, or else the last tier.</summary>
    public int NextTier => TokkaraPassData is { } season ? Math.Min(season.LastTier, tracks_.Where(season.Owns).Min(season.CollectedOf) + 1) : 1;

    /// <summary>The tier where something waits that the player hasn't taken yet; 0 when this season doesn't have it.</summary>
    public int FindTier(TokkaraPassReward.RewardType type, string id) =>
        TokkaraPassData is { } season ? Enumerable.Range(1, season.LastTier).FirstOrDefault(tier =>
            tracks_.Any(track => !season.IsCollected(track, tier) && RewardOf(track, tier) is { } reward && reward.type == type && reward.GetId() == id)) : 0;

    public bool IsClaimRewardAvailable() => ReadyCount > 0;

    // What is ready on a track up to a tier is seen together.
    public Task ClaimTokkaraPassFreeReward(int tier, Button button, Frame from) => Collect(button, from, () => NextOf(SEASONREWARDS.FREE, tier));
    public Task ClaimTokkaraPassPaidReward(int tier, Button button, Frame from) => Collect(button, from, () => NextOf(SEASONREWARDS.GOLD, tier));
    public Task ClaimTokkaraPassDiamondReward(int tier, Button button, Frame from) => Collect(button, from, () => NextOf(SEASONREWARDS.DIAMOND, tier));
    public Task ClaimLuckyDropReward(Button button) => Collect(button, button.Frame, NextDrop);
    public Task CollectAll(Button button) =>
        Collect(button, null, () => tracks_.Select(track => NextOf(track, int.MaxValue)).FirstOrDefault(claim => claim != null) ?? NextDrop());

    /// <summary>Collects the next reward once the previous press was answered, as only the answer says what comes next.</summary>
    private Task Collect(Button button, Frame? from, Func<CollectPassReward?> findNext)
    {
        var askedAt = Match.Here;
        // What comes would cover a game that has begun meanwhile.
        return collecting_.Do(button.Object, () => Match.HasBegunSince(askedAt) ? Task.CompletedTask : CollectNow(button, from, findNext));
    }

    private async Task CollectNow(Button button, Frame? from, Func<CollectPassReward?> findNext)
    {
        (TokkaraPassRewardType, int?, int) asked = default;
        CollectPassReward? Next()
        {
            if (findNext() is not { } next) return null;
            // A server that doesn't count what was taken would be asked for ever.
            if (asked == (next.type, next.tier, ReadyCount)) return null;
            asked = (next.type, next.tier, ReadyCount);
            Count(next);
            return next;
        }

        if (Next() is not { } first) return;
        var answer = await Claim.Take<TokkaraPassWithRewardGrant>(button, RewardCollect, first, from, closes: false, new()
        {
            Next = taken =>
            {
                SetTokkaraPassData(taken.tokkaraPassData);
                return Next();
            },
        });
        if (answer == null) Log.Watch(RefreshTokkaraPassData());
        else
        {
            LogPackageId("OnCollectReward");
            valuePopup_?.Stop();
            valuePopup_ = StartRoutine(QueueValuePopupAfterClaim());
        }
    }

    private CollectPassReward? NextOf(SEASONREWARDS track, int upTo)
    {
        var season = TokkaraPassData!;
        var tier = season.CollectedOf(track) + 1;
        if (tier > upTo || !season.IsReady(track, tier) || !season.tiers.TryGetValue(tier, out var step)) return null;
        // Servers expect the gold track's number for the diamond one, too, and go by the tier.
        var ids = track == SEASONREWARDS.FREE ? step.rewards : step.tokkaraPassRewards;
        return new()
        {
            tier = tier, rid = ids.FirstOrDefault(),
            type = track switch
            {
                SEASONREWARDS.FREE => TokkaraPassRewardType.FREE,
                SEASONREWARDS.GOLD => TokkaraPassRewardType.GOLD_PASS,
                _ => TokkaraPassRewardType.DIAMOND_PASS,
            },
        };
    }

    private CollectPassReward? NextDrop() => TokkaraPassData!.luckyDrop is { ClaimableRewardCount: > 0 } drop
        ? new() { type = TokkaraPassRewardType.LUCKY_DROP, rid = drop.config.rewards.FirstOrDefault(), dropsLeft = drop.left }
        : null;

    private void Count(CollectPassReward claim)
    {
        if (claim.type == TokkaraPassRewardType.LUCKY_DROP)
            TW.StatsController.CountV2("button", 1, "tokkara_pass", "lucky_drop", TokkaraPassData!.eventId, "", "claim");
        else
        {
            // The request has the gold track's number for the diamond one, too.
            var idOf = claim.type == TokkaraPassRewardType.DIAMOND_PASS
                ? TokkaraPassData!.tiers[claim.tier ?? 0].Of(SEASONREWARDS.DIAMOND).FirstOrDefault()
                : claim.rid;
            TW.StatsController.CountV2("button", 1, "tokkara_pass", "claim_reward", TokkaraPassData!.eventId,
                claim.type switch { TokkaraPassRewardType.FREE => "free_track", TokkaraPassRewardType.GOLD_PASS => "paid_track", _ => "diamond_track" },
                $"{claim.tier}_{idOf}");
        }
    }

    private static void ExplainSkip(int code, string reason)
    {
        const string Reached = "GP_SKIP_REACHED_DESC";
        if (code == NetworkController.RETURN_CODE_HOST_UNREACHABLE || reason != Reached && TWLanguageManager.Instance.ContainsToken(reason))
            Claim.Explain(code, reason);
        else ActionShowGenericPopup.Create("GP_SKIP_REACHED_TITLE", Reached, primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    /// <summary>Buys the next tier for cash.</summary>
    public async Task<bool> skipTier(Button button, int tier, int price)
    {
        if (await Claim.Take<TokkaraPassWithReceipt>(button, "/user/tokkarapass/skipTier", new SkipTier { tier = tier, price = price },
            more: new() { Refused = ExplainSkip }) is not { } answer)
        {
            Log.Watch(RefreshTokkaraPassData());
            return false;
        }
        if (answer.Cash == null) UserController.Instance.Purse.Pay(0, price);
        SetTokkaraPassData(answer.tokkaraPassData);
        UserController.GetCurrentUser()?.UpdateChestQueueData(answer.chesQueueData);
        SoundManager.Instance.PlaySound(SOUNDS.TOKKARA_PASS_BUTTON, SOUNDPOOL.COMMON);
        LogPackageId("OnTierSkipped");
        return true;
    }
}
