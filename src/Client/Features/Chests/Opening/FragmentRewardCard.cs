/*
 * Fills a chest card with the pieces of one item, picks its sounds by rarity and counts the reward
 * in the statistics. The card is shown in two ways: ShowCard of the base class throws it in and
 * asks for its sound a moment later, while OnBonusFragmentReveal turns it up in place and plays
 * its sounds itself. Both go through SetupRewardCardUI, which has to run first because it sets the
 * reward and the flag that the sounds and IsSpecial read.
 */
namespace Duzu;

/// <summary>The card for pieces of an item, with how many of them the player has.</summary>
public sealed class FragmentRewardCard : RewardCard<FragmentRewardInfo>
{
    private const float UntilExcessHint = 2.2f, TurnTime = .2f;

    [Bound] private GrantNote About = null!;
    [Bound] private SceneObject FragmentCardVfx = null!;
    private TokkaraPassReward pieces_ = new();
    private bool isWhole_;

    /// <summary>Whether the last piece has come.</summary>
    public override bool IsSpecial => isWhole_;

    protected override void SetupRewardCardUI(ChestRewardPopup chestRewardPopup, FragmentRewardInfo rewardInfo)
    {
        pieces_ = TokkaraPassReward.Pieces(rewardInfo.packName, rewardInfo.fragmentCount);
        Face.SetReward(pieces_);
        FragmentCardVfx.SetActive(rewardInfo.showVfx);
        isWhole_ = About.Show(pieces_);
        if (InventoryController.Instance.FindCard(rewardInfo.packName) is { } thing)
            Count(thing, rewardInfo.fragmentCount, chestRewardPopup.GetChestInfo().chestId);
        // The hint is for an owned item whose MaxFragments is 0. The shown flag is set when the
        // toast appears and not here, so a scheduled call that never runs leaves the hint due for
        // a later card.
        if (!DuzuCache.ExcessFragmentFtueShown && InventoryController.Instance.FindCard(rewardInfo.packName) is { IsOwned: true, MaxFragments: 0 })
            Schedule(ShowExcessHint, UntilExcessHint);
    }

    private static void Count(InventoryCardInfo thing, int pieces, string chest)
    {
        // A phylum takes the first place and pushes the kind to the second: for the kind "dice",
        // step 0 sends "inventory_not_null" and "dice", but step 2 sends "dice" and "".
        static void Step(int step, string kind, string phylum = "", string id = "", string rarity = "") =>
            TW.StatsController.CountV2("debug", step, "chest_fragment_inventory", phylum.Length > 0 ? phylum : kind, phylum.Length > 0 ? kind : "", id, rarity);

        Step(0, thing.Kind, "inventory_not_null", thing.assetId, thing.Item.purchaseInfo.Rarity);
        TW.StatsController.CountV2("debug", pieces, "chest_fragment", thing.assetId, chest, $"{thing.Fragments}");
        // Without the first test, 0 pieces of a maximum of 0 would count as whole. For an item not
        // yet owned, 10 of 10 sends step 1 and 9 of 10 sends step 2.
        var isWhole = thing.MaxFragments > 0 && thing.Fragments >= thing.MaxFragments;
        if (thing.IsOwned)
        {
            if (isWhole) TW.StatsController.CountV2("debug", 1, "upgrade_animation", thing.Kind, thing.assetId, "reward_screen");
            return;
        }
        Step(isWhole ? 1 : 2, thing.Kind);
        if (isWhole) TW.StatsController.CountV2("debug", pieces, "chest_fragment_completion", thing.assetId, chest, $"{thing.Fragments}");
        Step(3, thing.Kind);
    }

    private static void ShowExcessHint()
    {
        DuzuCache.ExcessFragmentFtueShown = true;
        Toast.Show("FRAGMENTS_EXCESS_TEXT");
    }

    /// <summary>Shows the pieces of the bonus item in place of its offer.</summary>
    public void OnBonusFragmentReveal(FragmentRewardInfo rewardInfo, ChestRewardPopup chestRewardPopup, Action onComplete)
    {
        Object.SetActive(true);
        SetupRewardCardUI(chestRewardPopup, rewardInfo);
        GetComponent<RewardCardAnimation>()!.TurnUp(TurnTime, onComplete);
        SoundManager.Instance.PlaySound(
            RewardRendererHelper.GetRenderValues(pieces_).Rarity switch
            {
                "EPIC" => SOUNDS.DUZU_BONUS_ITEM_EPIC,
                "RARE" => SOUNDS.DUZU_BONUS_ITEM_RARE,
                _ => SOUNDS.DUZU_BONUS_ITEM_COMMON,
            },
            SOUNDPOOL.COMMON);
        PlayFragmentCollectSound();
    }

    /// <summary>
    /// More than a getter: each call also plays the collect tone, and the caller plays the returned
    /// sound on top of it.
    /// </summary>
    protected override string GetCardShowSound()
    {
        PlayFragmentCollectSound();
        return RewardRendererHelper.GetRenderValues(pieces_).Rarity switch
        {
            "EPIC" => SOUNDS.DUZU_SPECIAL_CARD_2,
            "RARE" => SOUNDS.DUZU_SPECIAL_CARD_1,
            _ => SOUNDS.DUZU_CARD_FROM_CHEST,
        };
    }

    private static void PlayFragmentCollectSound() => SoundManager.Instance.PlaySound(SOUNDS.DUZU_PROGRESS_TONE_NEW_LOOP, SOUNDPOOL.COMMON);
}
