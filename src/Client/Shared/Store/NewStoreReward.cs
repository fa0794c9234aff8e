/*
 * Shows what a purchase brought in one of three layouts and lets the player collect it. Init
 * clears the last layout, picks the new one and sets collect_ to the handler that goes with it.
 * OnPopupEnable then plays the entrance for whichever layer Init has turned on, so Init has to
 * come first. The collect button and OnBack both end in OnCollect, which runs collect_: cards fly
 * off before the popup hides, a single thing hides it at once, and pieces fill their bar and leave
 * the popup open with a close button.
 */
namespace Duzu;

/// <summary>
/// Gives thanks for a purchase: one thing stands alone and large, pieces with what they belong to, and all else on cards beside one another. It's the player's
/// already, however this ends.
/// </summary>
public sealed partial class NewStoreReward : PopupBase, IPopupEnable, IPopupDisable
{
    private const float PopInTime = 1, ItemSize = 500, EmojiPackSize = 800;

    [Bound] private RewardCards GrantLayer = null!;
    [Bound] private Frame ItemLayer = null!;
    [Bound] private Picture ItemRewardImages = null!;
    [Bound] private Label vcReward_TWL = null!;
    [Bound] private ParticleEmitter StarParticle = null!;
    [Bound] private Button CollectButton = null!;
    [Bound] private SceneObject CloseButtonLayer = null!, PurchaseLayer = null!, PlayPointsLayer = null!;
    private string packageId_ = "";
    private Purse.Arrival? arrival_;
    /// <summary>
    /// Does nothing until Init chooses a handler, so OnCollect never meets null.
    /// </summary>
    private Func<Task> collect_ = static () => Task.CompletedTask;

    /// <returns>False when there is nothing to show.</returns>
    public bool Init(DuzuRewards granted)
    {
        ResetLayers();
        (packageId_, arrival_) = (granted.Source, granted.Arrival);
        PlayPointsLayer.SetActive(PlayPointsController.Instance.IsPlayPointsPack(packageId_));
        PurchaseLayer.SetActive(!PlayPointsLayer.ActiveSelf);
        // The pattern also tests for null, so this branch is taken only for pieces of one known
        // thing. The next one needs exactly one reward that isn't lent, no chests and a card for
        // it. All else goes on cards: one thing with a chest, for example, or a lent one.
        if (PiecesOf(granted) is var (thing, count)) SetFragmentGrantItem(thing, count);
        else if (granted.GetRewards() is [{ rentedAsset: null } reward] && granted.chests is not { Count: > 0 }
            && RewardPreviewHandler.CardOf(reward) is { } item)
            SetItemReward(item);
        else return SetGrantItems(granted.GetRewardsWithChests());
        return true;
    }

    private void ResetLayers()
    {
        foreach (var layer in new[] { GrantLayer.Object, ItemLayer.Object, FragmentLayer, vcReward_TWL.Object, CloseButtonLayer }) layer.SetActive(false);
        // Collecting pieces hides this button, so it has to come back for the next grant.
        CollectButton.Object.SetActive(true);
        GrantLayer.Show([]);
    }

    private bool SetGrantItems(List<TokkaraPassReward> rewards)
    {
        collect_ = OnStarterCollectClick;
        GrantLayer.Object.SetActive(true);
        CollectButton.Label!.UpdateTokenAndRefresh(rewards.Count == 1 ? "COLLECT_TEXT_TOKEN" : "COLLECT_ALL_TOKEN");
        if (rewards.Exists(reward => reward.type == TokkaraPassReward.RewardType.NO_ADS)) Say("NO_ADS_ACTIVATED");
        // GrantLayer's answer becomes that of Init, which tells the caller whether there is
        // anything to show. The two other layouts always have something.
        return GrantLayer.Show(rewards);
    }

    private void SetItemReward(InventoryCardInfo item)
    {
        TW.StatsController.CountV2("popup", 1, "purchase_congrats", "", packageId_, item.Kind, item.assetId);
        collect_ = OnItemCollectClick;
        CollectButton.Label!.UpdateTokenAndRefresh("COLLECT_TEXT");
        ItemLayer.Object.SetActive(true);
        ItemRewardImages.Art = PictureOf(item);
        ItemRewardImages.Frame.Size = new(item.type == InventoryCardType.EMOJIPACK ? EmojiPackSize : ItemSize);
        Say(item.Item.Title);
    }

    /// <summary>The picture of a thing; that of its kind for what this version of the game hasn't got yet.</summary>
    private static string PictureOf(InventoryCardInfo thing) => Art.Pictures.Named(thing.Picture) ?? Art.Pictures.Find("reward", thing.Kind)!;

    private void Say(string token)
    {
        vcReward_TWL.Object.SetActive(true);
        vcReward_TWL.UpdateTokenAndRefresh(token);
    }

    public void OnPopupEnable()
    {
        // OnCollect turns the button off and leaves it so; each opening starts with it on.
        CollectButton.Interactable = true;
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_REWARD_GRANT, SOUNDPOOL.COMMON);
        StarParticle.Burst();
        if (GrantLayer.Object.ActiveSelf) GrantLayer.Deal();
        if (!ItemLayer.Object.ActiveSelf) return;
        // The picture is fitted within the layer first. The entrance then scales the layer around
        // it from nothing to full size, so the two scales don't disturb each other.
        FitItem();
        ItemLayer.Scale = default;
        ItemLayer.Scale(1, PopInTime).Ease(Ease.InOutCirc).CompleteWhenStopped();
    }

    protected override void OnRectChanged() => FitItem();

    /// <summary>
    /// Shrinks the picture to the layer's height but never enlarges it. In a layer 600 high, an
    /// emoji pack of 800 is scaled by 600 / 800 = 0.75, while a thing of 500 would get 1.2 and
    /// stays at 1.
    /// </summary>
    private void FitItem() => ItemRewardImages.Frame.Scale = new(Math.Min(1, ItemLayer.Height / ItemRewardImages.Frame.Height));

    public void OnPopupDisable()
    {
        TW.StatsController.CountV2("popup", 1, "purchase_congrats", "hide", packageId_);
        // Let go only here, since OnStarterCollectClick still hands it to Fly before it hides the
        // popup.
        arrival_ = null;
    }

    /// <summary>Collects the rewards when the player goes back, too: nobody should miss what they have got.</summary>
    public override bool OnBack()
    {
        // A visible close button means that the pieces are collected, so going back just closes.
        // While a collect is under way the button is off, and going back does nothing.
        if (CloseButtonLayer.ActiveSelf) Hide();
        else if (CollectButton.Interactable) Log.Watch(OnCollect());
        return true;
    }

    private async Task OnCollect()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        // Turned off before the wait, so that a second press or OnBack can't collect again while
        // the cards still fly.
        CollectButton.Interactable = false;
        await collect_();
    }

    /// <summary>Lets each card fly to where it's kept.</summary>
    private async Task OnStarterCollectClick()
    {
        CountCollect();
        if (arrival_?.Amount is { Coins: > 0 } or { Cash: > 0 }) TW.StatsController.CountV2("debug", 1, "coin_fly_animation", "store", "TRUE");
        await GrantLayer.Fly(arrival_);
        Hide();
    }

    /// <summary>Collects a thing; in the lobby it's seen in play next.</summary>
    private Task OnItemCollectClick()
    {
        CountCollect();
        Hide();
        return Task.CompletedTask;
    }

    private void CountCollect() => TW.StatsController.CountV2("button", 1, "collect_all", "purchase", packageId_);

    private void OnCloseClicked()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        Hide();
    }
}
