using System.Collections;
using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>One part of a grant, shown alone.</summary>
/// <param name="Reward">What it is.</param>
/// <param name="displayObject_">What shows it.</param>
/// <param name="description_">How much of it; empty when the card says so.</param>
/// <param name="animationScale_">How large it grows where there is room.</param>
internal sealed record DisplayItem(TokkaraPassReward Reward, Frame displayObject_, string description_, float animationScale_);

/// <summary>A button beside the one that collects.</summary>
/// <param name="ActionButtonToken">The token of the button's text.</param>
/// <param name="OnClickAction">Gets the button.</param>
public sealed record SequestionalGLButton(string ActionButtonToken, Action<Button> OnClickAction)
{
    /// <summary>The values in the button's text.</summary>
    public Dictionary<string, string>? ActionButtonArgs { get; init; }
    /// <summary>The picture beside the button's text.</summary>
    public string ActionButtonImage { get; init; } = "";
    /// <summary>Whether the button can be pressed.</summary>
    public bool ActionbuttonState { get; init; } = true;
}

/// <summary>
/// Shows a grant thing by thing: each grows into its place alone, and flies to where it's kept when the player goes on to the next.
/// All of it is the player's already, however this ends.
/// </summary>
public sealed class SequentialGrantLayer : PopupBase, IPopupEnable, IPopupDisable
{
    private const float GrowTime = .6f, SmallestScale = .1f, ThingScale = 1.8f, ChestScale = 2.5f, NoteHeight = 200, NoteGap = 24, AmountWidth = 460;

    /// <summary>The order of rewards: money first and chests last; what can be owned stands together, before what is only lent.</summary>
    private static readonly RewardType[] order_ =
    [
        RewardType.cash, RewardType.FREE_POWERUP, RewardType.GOLDPASS_DISCOUNT, RewardType.FIFTH_CHEST_SLOT, RewardType.CHEST_QUEUE,
        RewardType.coins, RewardType.xp,
        RewardType.counted, RewardType.questMilestone, RewardType.CE_POINTS_MODIFIER,
        RewardType.NO_ADS, RewardType.none, RewardType.rentedAssets,
        .. BoosterKind.All.Select(kind => kind.Reward), RewardType.voice_pack, RewardType.fragments, RewardType.chest,
    ];

    [Bound] private Label Title = null!;
    [Bound] private Frame Scene = null!;
    /// <summary>The parts of the grant. Money and chests stand free, all else is on a card.</summary>
    [Bound] private Picture CashImage = null!, CoinsImage = null!, xpLayer = null!, ChestLayer = null!;
    [Bound] private GenericRewardIconCard objectLayer = null!;
    [Bound] private GrantNote Description = null!;
    [Bound] private SceneObject Head = null!, Buttons = null!, toolTipRef = null!;
    [Bound] private Button CollectButton = null!, ActionButton = null!;
    [Bound] private ParticleEmitter starParticle = null!;

    private readonly List<DisplayItem> displayItems_ = [];
    /// <summary>The place of the next reward.</summary>
    private int currIndex_;
    private Purse.Arrival? arrival_;
    private string purchasedPack_ = "";
    private SequestionalGLButton? buttons_;

    internal Action? OnCollectClicked { get; set; }

    private TokkaraPassReward Shown => displayItems_[currIndex_ - 1].Reward;
    private Frame currDisplayObject_ => displayItems_[currIndex_ - 1].displayObject_;

    /// <param name="title">The reason why the player gets it.</param>
    /// <param name="rewards">In any order.</param>
    /// <param name="arrival">The money among them, while the purse doesn't show it yet.</param>
    /// <param name="purchasedPack">For statistics.</param>
    /// <param name="buttons">A button beside the one that collects. Null for one that puts the thing to use.</param>
    public void Init(string title, IEnumerable<TokkaraPassReward> rewards, Purse.Arrival? arrival = null, string purchasedPack = "",
        SequestionalGLButton? buttons = null)
    {
        (arrival_, purchasedPack_, buttons_, currIndex_) = (arrival, purchasedPack, buttons, 0);
        ActionButton.Label!.UpdateTokenAndRefresh(buttons?.ActionButtonToken ?? "GRANT_USE", buttons?.ActionButtonArgs);
        ActionButton.Interactable = buttons is not { ActionbuttonState: false };
        ActionButton.Icon!.Art = buttons?.ActionButtonImage ?? "";
        ActionButton.Icon.Object.SetActive(buttons is { ActionButtonImage.Length: > 0 });
        toolTipRef.SetActive(buttons is { ActionbuttonState: true });
        Title.UpdateTokenAndRefresh(title);
        displayItems_.Clear();
        displayItems_.AddRange(rewards.OrderBy(reward => Array.IndexOf(order_,
            reward.rentedAsset != null ? RewardType.rentedAssets : order_.Contains(reward.type) ? reward.type : RewardType.none))
            .Select(GetDisplayItem));
        DisableObjects();
    }

    private DisplayItem GetDisplayItem(TokkaraPassReward reward) => reward.type switch
    {
        RewardType.cash => new(reward, CashImage.Frame, RewardRendererHelper.GetRenderValues(reward).Text, ThingScale),
        RewardType.coins => new(reward, CoinsImage.Frame, RewardRendererHelper.GetRenderValues(reward).Text, ThingScale),
        RewardType.xp => new(reward, xpLayer.Frame, RewardRendererHelper.GetRenderValues(reward).Text, ThingScale),
        RewardType.chest => new(reward, ChestLayer.Frame, RewardRendererHelper.GetRenderValues(reward).Text, ChestScale),
        _ => new(reward, objectLayer.Frame, "", ThingScale),
    };

    private void DisableObjects()
    {
        foreach (var display in new Component[] { CashImage, CoinsImage, xpLayer, ChestLayer, objectLayer }) display.Object.SetActive(false);
    }

    public void OnPopupEnable()
    {
        foreach (var part in new[] { Head, Buttons }) part.SetActive(true);
        DisplayNext();
    }

    public void OnPopupDisable()
    {
        TW.StatsController.CountV2("popup", 1, "collect_popup_purchase", "hide", purchasedPack_);
        arrival_ = null;
    }

    private void DisplayNext()
    {
        DisableObjects();
        var (reward, display, amount, _) = displayItems_[currIndex_];
        TW.StatsController.CountV2("popup", currIndex_, "collect_popup_purchase", purchasedPack_, GrantStatistics.GetItemForStat(reward),
            GrantStatistics.GetItemQuantity(reward), GrantStatistics.GetThingId(reward));
        currIndex_++;
        display.Object.SetActive(true);
        if (display.Object.GetComponent<GenericRewardIconCard>() is { } card) card.SetReward(reward);
        else display.Object.GetComponent<Picture>()!.Art = RewardRendererHelper.GetRenderValues(reward).Art;
        Description.Show(reward, amount);
        // Things say "Okay": they have often been collected just before, on a card.
        CollectButton.Label!.UpdateTokenAndRefresh(reward.IsMoney || reward.type == RewardType.chest ? "COLLECT_TEXT" : "OKAY_TOKEN");
        ActionButton.Object.SetActive(buttons_ != null || Usable != null);
        AnimateNext();
    }

    private void AnimateNext()
    {
        SoundManager.Instance.PlaySound(
            RewardRendererHelper.GetRenderValues(Shown).Rarity switch
            {
                "RARE" => SOUNDS.DUZU_BONUS_ITEM_RARE,
                "EPIC" => SOUNDS.DUZU_BONUS_ITEM_EPIC,
                "LEGENDARY" => SOUNDS.EVENT_REWARD_GRANT,
                _ => SOUNDS.DUZU_BONUS_ITEM_COMMON,
            },
            SOUNDPOOL.COMMON);
        Arrange();
        var (card, scale) = (currDisplayObject_, currDisplayObject_.Scale);
        card.Scale = new(SmallestScale);
        card.Scale(scale, GrowTime).Ease(Ease.InOutSine).CompleteWhenStopped();
        if (!Shown.IsMoney) starParticle.Burst();
        Utils.PunchScale(CollectButton.Object, .08f, .3f);
    }

    protected override void OnRectChanged()
    {
        // Its parts get their new places only now.
        if (currIndex_ > 0) Schedule(Arrange, 0);
    }

    private void Arrange()
    {
        var (card, note, isBroad) = (currDisplayObject_, Description.Frame, Scene.Width > Scene.Height);
        Tweens.Kill(card);
        // The note stands below the reward, in a broad window beside it.
        card.LocalPosition = starParticle.Frame.LocalPosition = new(0, isBroad ? 0 : NoteHeight / 2);
        card.Scale = new(Math.Min(displayItems_[currIndex_ - 1].animationScale_, (Scene.Height - (isBroad ? 0 : NoteHeight)) / card.Height));
        var size = card.Size * card.Scale;
        if (isBroad && displayItems_[currIndex_ - 1].description_.Length > 0)
        {
            // The reward and its amount stand side by side, around the middle.
            note.Width = AmountWidth;
            card.LocalPosition = starParticle.Frame.LocalPosition = new(-(AmountWidth + NoteGap) / 2, 0);
            note.LocalPosition = new((size.X + NoteGap) / 2, 0);
            return;
        }
        note.Width = isBroad ? (Scene.Width - size.X) / 2 - 2 * NoteGap : Scene.Width;
        note.LocalPosition = isBroad ? new((Scene.Width + size.X) / 4, 0) : new(0, card.LocalPosition.Y - size.Y / 2 - NoteHeight / 2 - NoteGap);
    }

    /// <summary>The thing that the player could play with from now on.</summary>
    private InventoryCardInfo? Usable =>
        Shown.type != RewardType.emojiPack && RewardPreviewHandler.CardOf(Shown) is { state: InventoryCardState.OWNED or InventoryCardState.RENTED } thing
            ? thing
            : null;

    public override bool OnBack()
    {
        if (Buttons.IsActive) Log.Watch(OnCollectButtonClick());
        return true;
    }

    private async Task OnActionButtonClick(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        if (buttons_ != null)
        {
            buttons_.OnClickAction(button);
            return;
        }
        var shown = Shown;
        if (Usable is { } thing) await InventoryController.Instance.OnEquipClicked(button, thing);
        // It may have been collected by the other button meanwhile.
        if (Buttons.IsActive && Shown == shown) await OnCollectButtonClick();
    }

    private async Task OnCollectButtonClick()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", currIndex_ - 1, "collect_button_purchase", purchasedPack_, GrantStatistics.GetItemForStat(Shown),
            GrantStatistics.GetItemQuantity(Shown));
        if (currIndex_ == 1) OnCollectClicked?.Invoke();
        var flight = ActionFlyRewardToHud.Create(arrival_, null, [FlyingReward.Of(Shown, Scene)]).Fly();
        if (currIndex_ < displayItems_.Count)
        {
            Log.Watch(flight);
            DisplayNext();
            return;
        }
        foreach (var part in new[] { Head, Buttons, Description.Object }) part.SetActive(false);
        _ = currDisplayObject_.Scale(0, GrowTime / 2).Ease(Ease.InBack);
        await flight;
        Hide();
    }

    /// <summary>Has a grant shown card by card, money too, with this button beside the one that collects.</summary>
    public static Func<DuzuRewards, IEnumerator> With(SequestionalGLButton button) => granted =>
    {
        granted.SGLActions = button;
        return Enumerable.Empty<object>().GetEnumerator();
    };
}
