namespace Duzu;

// What tokens bring, and what brings tokens outside games.
public sealed partial class CollectionEventController
{
    private readonly LeftRewards<CollectionEventRewardClaimResponse> left_ = new("/user/collectible/claimuncollected", _ => { }, ClaimUncollected);

    private static async Task<CollectionEventRewardClaimResponse?> ClaimUncollected(Button button, Action gone)
    {
        TW.StatsController.CountV2("button", 1, "collection_event", "milestone_reward_collect", "uncollected");
        var answer = await Claim.Take<CollectionEventRewardClaimResponse>(button, "/user/collectible/claimuncollected",
            more: new() { IsLeft = true, Gone = gone });
        TW.StatsController.CountV2("debug", 1, "collection_event", "claimUnCollectedReward", "OnUncollectedRewardClaimResponse",
            $"{answer != null}_{(answer?.rewardsGranted.Exists == true ? answer.rewardsGranted.ToString() : "")}");
        return answer;
    }

    /// <summary>Told the number of tokens that have come from outside a game.</summary>
    public News<int> TokensGranted { get; } = new();

    /// <summary>Adds what the player has got, as the table or a grant tells it.</summary>
    internal void IncrementProgression(int delta)
    {
        if (delta <= 0) return;
        var waits = Progress.Claimable > 0;
        progressionRewardHandler.IncrementProgression(delta);
        // For a reward that waited before, a reminder is planned already.
        if (!waits) UpdateNotification();
        Changed.Tell();
    }

    private void SetProgress(int progress)
    {
        progressionRewardHandler.SetProgress(progress);
        UpdateNotification();
        Changed.Tell();
    }

    /// <summary>Takes the rewards of all steps that are reached, at once. The player sees what they have brought.</summary>
    /// <param name="button">The button, which shows a spinner meanwhile.</param>
    /// <param name="from">The place where the reward is seen.</param>
    public async Task<bool> claimAllReward(Button button, Frame from)
    {
        TW.StatsController.CountV2("button", 1, "collection_event", "milestone_reward_collect", Model.eventId);
        var shown = GrantedRewardsPopup.With(POPUPS.DUZU_REWARD_POPUP, () => new(TextOf("TITLE"), "MILESTONE_COMPLETED", new()
        {
            ["num1"] = $"{Progress.completedTier + 1}", ["num2"] = $"{Progress.maxTiers}",
        }));
        var request = new CollectCollectionReward { collected = progressionRewardHandler.RewardCollected };
        if (await Claim.Take<CollectionEventRewardClaimResponse>(button, "/user/collectible/claim", request, from, closes: false,
            more: new() { ShownBy = shown }) is not { } answer)
            return false;
        OnRewardClaimResponse(answer);
        return true;
    }

    private void OnRewardClaimResponse(CollectionEventRewardClaimResponse answer)
    {
        progressionRewardHandler.SetReward(answer.lastClaimedMS);
        // The table may know of more.
        SetProgress(Math.Max(answer.CurrentProgress, progressionRewardHandler.currentProgression));
        if (!answer.rewardsGranted.Exists) Toast.Show("REWARD_BEING_PROCESSED");
    }

    /// <summary>Offers the uncollected rewards of an earlier event.</summary>
    private void CheckAndShowUncollectedFlow()
    {
        var left = Model.uncollectedRewards?.rewards ?? JSONNode.None;
        if (left.Exists) TW.StatsController.CountV2("debug", 1, "collection_event", "claimUnCollectedReward", "CheckAndShowUncollectedFlow");
        left_.Offer(left.Exists ? CollectionGrant.Split(left) : [], "COLLECTIBLE_FEST");
    }

    /// <summary>Collects the free tokens that everybody begins with.</summary>
    public async Task claimFreeReward()
    {
        TW.StatsController.CountV2("button", 1, "collection_event", "milestone_reward_collect", "free");
        var told = await Claim.Ask<CollectionEventFreeReward>("/user/collectible/claimfree");
        if (told is not { Success: true, Payload: { } answer })
        {
            // Taken on another device: a login tells how things stand.
            if (told.ErrorCode == NetworkController.RETURN_CODE_ERROR) UserController.Instance.StartExtendedUserDataGet();
            return;
        }
        Model.FreeReward = null;
        SetProgress(answer.finalProgress);
        ShowTokens(((JSONNode)answer.grant).Int, "WELCOME_COLLECTIBLE", "HERE_FREE_REWARD", LbRefreshSource.Free);
    }

    /// <summary>
    /// Shows how many tokens have come, and lets them fly when the player has seen that. When a game has begun meanwhile, the lobby shows them later.
    /// </summary>
    private void ShowTokens(int tokens, string title, string text, LbRefreshSource source) => LobbyTurn.ShowUnlessPlaying(
        () => SingleRewardPopup.Show(TokkaraPassReward.Counted("collectionTokens", tokens), new()
        {
            headertxt = title, rewardDesc = text, btntxt = "COLLECT_TEXT_TOKEN", source = "freeCollectionreward", art = TokenArt,
            primaryAction = () => onProgressionGrant(tokens, source),
        }), askedAt: null);

    private void onProgressionGrant(int tokens, LbRefreshSource source)
    {
        if (CurrentLbState == LbState.UNASSIGNED) Log.Watch(CheckToUnlockLeaderboard());
        else RefreshLeaderboardData(source);
        if (TokensGranted.IsHeard) TokensGranted.Tell(tokens);
        else ActionInitiateFlyIconToTarget.Create(new(CollectionEventFeature.Entry, TokenArt)).RunAction();
    }

    // Clips and money

    /// <summary>The pack or the clip that brings the player more tokens; null when there is none, or nothing more to reach.</summary>
    public CollectionEventPurchaseViewInfo? PurchaseViewInfo => !canShowProgress || !Progress.HasTiersToComplete ? null : Model.purchaseType switch
    {
        PurchaseType.MONEY when Config?.iapPack is { prices.Length: > 0 } pack => new(PurchaseType.MONEY, pack.progressCount) { iapPack = pack },
        PurchaseType.ADS when Config?.adsPack is { } clip => new(PurchaseType.ADS, clip.progressCount)
        {
            adsPlacementId = AdsController.RewardedPlacements.COLLECTION_EVENT_PROGRESS,
        },
        _ => null,
    };

    public void OnPurchaseClick()
    {
        if (PurchaseViewInfo is not { } offer) return;
        TW.StatsController.CountV2("button", 1, "collectionEvent", "purchase", $"{offer.Type}", offer.iapPack?.pkgId ?? "", offer.iapPack?.offerPercent ?? "");
        if (offer.iapPack is { } pack) PaymentController.Instance.Purchase(pack.pkgId, "collectionEventController");
        else AdsController.Instance.ShowRewardedVideo(offer.adsPlacementId, [], OnAdsGrant);
    }

    private void OnAdsGrant()
    {
        var tokens = Config?.adsPack?.progressCount ?? 0;
        IncrementProgression(tokens);
        CountGrant("onAdsGrant", Config?.adsPack?.progressCount ?? -1);
        ShowTokens(tokens, "PROGRESS_AND_EARN", "HERE_REWARD", LbRefreshSource.Ads);
    }

    private void CountGrant(string what, int amount) => TW.StatsController.CountV2("debug", 1, "collectionEvent", what, $"{amount}", $"{Config != null}");

    /// <summary>Counts and shows the tokens of the event's own pack.</summary>
    internal void OnIAPGrant(CollectionPurchase bought)
    {
        if (bought.Progress is { } progress) SetProgress(progress);
        CountGrant("onIapGrant_Post", progressionRewardHandler.currentProgression);
        ShowTokens(Config?.iapPack?.progressCount ?? 0, "PROGRESS_AND_EARN", "HERE_REWARD", LbRefreshSource.Iap);
    }

    /// <summary>Counts the tokens that were in a pack of the store.</summary>
    internal void ApplyBundleGrant(CollectionPurchase bought)
    {
        var before = progressionRewardHandler.currentProgression;
        if (bought.Progress is { } progress) SetProgress(progress);
        CountGrant("applyBundleGrant_Post", progressionRewardHandler.currentProgression);
        onProgressionGrant(progressionRewardHandler.currentProgression - before, LbRefreshSource.Iap);
    }

    /// <summary>The rewards of the last step.</summary>
    public List<TokkaraPassReward> getFinalRewards() =>
        Config is { tiers: [.., var last] } config ? TokkaraPassReward.DeserializeBulk(config.RewardsOf(last)) : [];
    public bool HasClaimedLastReward() => Progress.claimedLast;

    internal void OnGranted(DuzuRewards rewards)
    {
        if (rewards.Count("collectionTokens") is > 0 and var tokens)
        {
            IncrementProgression(tokens);
            onProgressionGrant(tokens, LbRefreshSource.Iap);
        }
        // The next login tells how long the modifier lasts.
        if (rewards.cePointsModifierMeta is not { } modifier) return;
        (cePointsModifierMeta, modifierEnd_) = (modifier, long.MaxValue);
        UserController.Instance.StartExtendedUserDataGet();
    }
}
