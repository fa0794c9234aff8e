namespace Duzu;

/// <summary>Shows more closely what a tier brings. Whoever lacks the pass for it is led there.</summary>
internal static class PassPreview
{
    private static TokkaraPassController Pass => TokkaraPassController.Instance;

    public static void showRewardInfo(TokkaraPassReward reward, SEASONREWARDS track, int tier)
    {
        TW.StatsController.CountV2("button", 1, "tokkara_pass", "card", Pass.TokkaraPassData!.eventId,
            track switch { SEASONREWARDS.FREE => "free_track", SEASONREWARDS.GOLD => "paid_track", _ => "diamond_track" },
            $"{tier}_{Pass.TokkaraPassData.tiers[tier].Of(track).FirstOrDefault()}");
        var isOwned = Pass.TokkaraPassData.Owns(track);
        if (!isOwned && RewardPreviewHandler.TryShowOffer(reward,
            () =>
            {
                Pass.LogPackageId("chest_PP_buy");
                ActionShowTokkaraPassPurchasePopup.Create("chest_pp_info", track == SEASONREWARDS.DIAMOND).RunAction();
            }, NameOf(track)))
            return;
        // Things say themselves where they can be had.
        if ((isOwned || RewardPreviewHandler.CardOf(reward) != null) && RewardPreviewHandler.TryShowPreview(reward)) return;
        SoundManager.Instance.PlayClickSound();
        StoreAssetPreview.Show(preview =>
        {
            preview.SetAssetPreviewPopupFromInfo(RewardPreviewHandler.InfoOf(reward) with
            {
                descriptionToken = track switch
                {
                    SEASONREWARDS.FREE => "FREE_TRACK_TOKEN_GP",
                    SEASONREWARDS.GOLD => "GOLDTRACK_TOKEN_GP",
                    _ => "DIAMOND_TRACK_TOKEN",
                }
            });
            if (isOwned) preview.SetCloseButton();
            else
                preview.SetBuyButton(NameOf(track), "",
                    () => ActionShowTokkaraPassPurchasePopup.Create("asset_preview", track == SEASONREWARDS.DIAMOND).RunAction());
        });
    }

    /// <summary>What a pass gives for as long as the season lasts.</summary>
    internal static IEnumerable<RewardPreview> Perks => new[]
    {
        TokkaraPassReward.RewardType.FIFTH_CHEST_SLOT, TokkaraPassReward.RewardType.GOLDPASS_DISCOUNT,
        TokkaraPassReward.RewardType.FREE_POWERUP,
    }.Select(type => new RewardPreview(type, reward =>
        RewardPreviewHandler.Tell(RewardPreviewHandler.InfoOf(reward) with
        {
            overideTitleToken = "PERK_TITLE",
            descriptionToken = $"{type}_PERK",
            // Some last for days of their own, and outlive the season.
            amount = reward.duration > 0 ? RewardRendererHelper.Hours(reward) : RewardPreviewHandler.InfoOf(reward).amount,
            seasonTimeLeft = reward.duration > 0 ? 0 : (long)Math.Max(0, ((Pass.TokkaraPassData?.endTime ?? default) - Clock.UtcNow).TotalMilliseconds),
        })));

    private static string NameOf(SEASONREWARDS track) => track == SEASONREWARDS.GOLD ? "PASS_GOLD_NAME" : "PASS_DIAMOND_NAME";

    /// <summary>Shows a booster that the season brings.</summary>
    public static void ShowBooster(BoosterType type)
    {
        ActionShowTokkaraPassUI.Create("booster_cell", Pass.IsTokkaraPassBought() ? Pass.FindTier(BoosterKind.Of(type)!.Reward, "") : 0).RunAction();
        if (!Pass.IsTokkaraPassBought()) ActionShowTokkaraPassPurchasePopup.Create("booster_cell", false).RunAction();
    }

    /// <summary>Shows the season at the tier that brings a thing. If the player lacks the pass for it, the offer of that pass opens above.</summary>
    public static void ShowSource(TokkaraPassReward.RewardType type, string id, int tier)
    {
        ActionShowTokkaraPassUI.Create(RewardSources.FromItem(type, id), tier).RunAction();
        var tracks = Enum.GetValues<SEASONREWARDS>().Where(track => Pass.RewardOf(track, tier) is { } reward && reward.type == type && reward.GetId() == id)
            .ToArray();
        if (tracks.Length > 0 && !Array.Exists(tracks, Pass.TokkaraPassData!.Owns))
            ActionShowTokkaraPassPurchasePopup.Create(type == TokkaraPassReward.RewardType.FIFTH_CHEST_SLOT ? "fifth_chest_slot" : "asset_preview",
                tracks[0] == SEASONREWARDS.DIAMOND).RunAction();
    }

    /// <summary>Offers the pass that brings a fifth chest slot. If none can be bought, says which level that takes, or that no season runs.</summary>
    public static void ShowFifthPlace()
    {
        if (Pass.IsOpen) ActionShowTokkaraPassPurchasePopup.Create("fifth_chest_slot", false).RunAction();
        else ActionShowGenericPopup.Create("SEASON_PASS", Pass.IsTokkaraPassRunning() ? "SP_REACH_LEVEL_GPS" : "SEASON_PASS_UNLOCK",
            bodyArgs: new() { ["NUM"] = $"{Pass.TokkaraPassData?.unlockLevel}" }).RunAction();
    }
}
