namespace Duzu;

/// <summary>A thing on its small table, its levels, and what can be done with it. Arrows, arrow keys and swipes lead to the next one.</summary>
public sealed class AssetPreviewPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private SceneObject levelSelectorLayer = null!;
    [Bound] private ItemPreviewComponent Large = null!;
    [Bound] private Picture Mark = null!;
    [Bound] private Shape rarityLayer = null!;
    [Bound] private Label RarityText = null!, Description = null!, levelUnavailableText = null!;
    [Bound] private SceneObject comingSoonLayer = null!;
    [Bound] private SceneObject assetsName = null!, rentalItemContainer = null!;
    [Bound] private Label rentalItemDurationText = null!;
    [Bound] private Animator upgradeDiceAnimationContainer = null!, upgradeCommonDiceAnimationContainer = null!, upgradeFrameAnimationContainer = null!;
    [Bound] private LevelTile[] Level = [];
    [Bound] private ItemActions Actions = null!;
    private InventoryCardInfo? card_;
    private PreviewSequence? sequence_;
    private int selectedLevel;
    private string trace_ = "";
    /// <summary>Whether the player has tapped the thing to see it in play.</summary>
    private bool assetTouched_;
    /// <summary>Whether the thing is sold for money, and only for a while.</summary>
    private bool isOnSale_;
    [Bound] private SceneObject LeftArrow = null!, RightArrow = null!;
    [Bound] private TimerDurationView timerDurationView = null!;

    protected override void OnCreated()
    {
        var swipes = Large.GetComponent<SwipeDetector>()!;
        swipes.OnSwipeLeft += () => GoTowards(right: true);
        swipes.OnSwipeRight += () => GoTowards(right: false);
        Large.Repeated += OnInnerBoxClicked;
        Actions.Finished += Hide;
        foreach (var tile in Level) tile.Chosen += onLevelSelected;
    }

    public void OnPopupEnable()
    {
        assetTouched_ = false;
        Follow(Stage.Pointers.KeyPressed, OnKey);
        Follow(InventoryController.Instance.OnInventoryUpdate, Refresh);
        Follow(StoreController.Instance.OnStorePackDataRefresh, CloseWhenOver);
    }

    /// <summary>Closes when the sale is over: nobody is shown a price that no longer holds.</summary>
    private void CloseWhenOver()
    {
        if (isOnSale_ && card_ is { IsOwned: false } && !IsOnSale(card_)) Hide();
    }

    private static NewStoreConfig? SaleOf(InventoryCardInfo card) =>
        Enum.TryParse<TokkaraPassReward.RewardType>(card.Kind, out var kind) ? StoreController.Instance.SoldAlone(kind, card.assetId) : null;
    /// <summary>The level at which a thing is sold alone, which may be above the first; 0 when it isn't sold alone.</summary>
    private static int GetGrantLevelIfVIPDice(InventoryCardInfo card) =>
        !card.IsOwned && int.TryParse(SaleOf(card)?.GrantItems.GetValueOrDefault("dice_level"), out var level) ? level : 0;

    private static bool IsOnSale(InventoryCardInfo card) => SaleOf(card) != null;

    /// <summary>Shows how long the thing is still on sale.</summary>
    private void EnableClock() =>
        timerDurationView.Init(card_ is { IsOwned: false } && SaleOf(card_) is { } sale ? StoreController.Instance.SecondsLeft(sale) * 1000 : 0);

    public void OnPopupDisable()
    {
        CancelAll();
        Large.Stop();
        if (card_ == null) return;
        TW.StatsController.CountV2("button", 1, "asset_preview_close", card_.Kind, card_.assetId, trace_);
        TW.StatsController.CountV2("popup", 1, "asset_preview_popup", "hide", card_.Kind, card_.assetId, trace_);
    }

    /// <param name="card">What to show.</param>
    /// <param name="sequence">The rewards through which the arrows lead; null for all things of this kind.</param>
    /// <param name="source">Where the player has found it.</param>
    /// <param name="buttonData">A button for when the thing can't be had in any other way; null for none.</param>
    /// <param name="pack">The pack as which the thing has just been bought; empty when it hasn't.</param>
    public void Initialize(InventoryCardInfo card, PreviewSequence? sequence, string source, CustomActionButtonData? buttonData = null, string pack = "")
    {
        (trace_, Actions.Source, Actions.Pack) = (source, source, pack);
        Actions.SetExternalAction(buttonData);
        SetExternalPagination(sequence);
        Show(card);
    }

    private void SetExternalPagination(PreviewSequence? sequence)
    {
        sequence_ = sequence;
    }

    /// <summary>
    /// Shows the thing at another level. Of a thing that the player owns, levels above the next one stay hidden; levels that are still to be made say
    /// so.
    /// </summary>
    private void onLevelSelected(int level)
    {
        TW.StatsController.CountV2("button", 1, "popup_preview_buttons", $"level_{selectedLevel}", card_!.Kind, card_.assetId);
        selectedLevel = level;
        var isComing = card_.MaxLevel > 0 && level > card_.MaxLevel;
        var isHidden = isComing || card_.IsOwned && level > card_.Level + 1;
        levelUnavailableText.Object.SetActive(isHidden && !isComing);
        comingSoonLayer.SetActive(isComing);
        if (isHidden)
        {
            levelUnavailableText.UpdateTokenAndRefresh("TK_UNLOCK_LEVEL_TOKEN", ("NUM", $"{level - 1}"));
            Large.Stop();
        }
        else Large.Play(RequestOf(card_, level));
    }

    /// <summary>What the preview shows of a thing. Dice and pawns wait until the player wants to see them in play.</summary>
    private static ItemPreviewRequest RequestOf(InventoryCardInfo card, int level) => new(card.Kind, card.assetId, level, IsAnimated: false);

    public void Show(InventoryCardInfo card)
    {
        (card_, isOnSale_) = (card, IsOnSale(card));
        if (sequence_?.Tracking == null) TW.StatsController.CountV2("popup", 1, "asset_preview_popup", card.Kind, card.assetId, trace_);
        SeeLevel(card, Math.Max(Math.Max(1, card.Level), GetGrantLevelIfVIPDice(card)));
        if (card.IsUpgradePossible) TW.StatsController.CountV2("debug", 1, "upgrade_animation", card.Kind, card.assetId, "preview_popup");
        Fill(card);
    }

    private void SeeLevel(InventoryCardInfo card, int level)
    {
        selectedLevel = level;
        levelUnavailableText.Object.SetActive(false);
        comingSoonLayer.SetActive(false);
        Large.Play(RequestOf(card, level));
    }

    private void Fill(InventoryCardInfo card)
    {
        // Emojis of a pack have arrows of their own.
        var isPack = card.type == InventoryCardType.EMOJIPACK && sequence_ == null;
        LeftArrow.SetActive(!isPack && sequence_ is not { HasPrev: false });
        RightArrow.SetActive(!isPack && sequence_ is not { HasNext: false });
        EnableClock();
        assetsName.GetComponentInChildren<Label>()!.UpdateTokenAndRefresh(card.Item.Title);
        var description = card switch
        {
            { IsOwned: true, MaxFragments: > 0 } => "CC_COLLECT_FRAGMENTS_TOKEN",
            { IsOwned: true, Fragments: > 0 } when !InventoryController.CanUpgrade => "KEEP_COLLECTING_FRAGMENTS_TEXT_TOKEN",
            _ => card.Description,
        };
        Description.Object.SetActive(description.Length > 0);
        if (description.Length > 0) Description.UpdateTokenAndRefresh(description);
        rarityLayer.Material = InventoryViewUtils.GetMaterialForRarityBtnBGBasedOnRarity(card.rarity);
        Mark.Art = $"Art/rarity-{card.rarity.ToLowerInvariant()}";
        RarityText.UpdateTokenAndRefresh(InventoryHelper.GetLocaleTokenForRarity(InventoryHelper.GetRarityFromText(card.rarity)));
        rentalItemContainer.SetActive(sequence_ is { rentDurationMs: > 0 });
        rentalItemDurationText.UpdateTextAndRefresh(LobbyCard.TimeText((sequence_?.rentDurationMs ?? 0) / 1000));
        SetLevelInfo(card);
        Actions.Show(card);
    }

    private void SetLevelInfo(InventoryCardInfo card)
    {
        // At the third level there is nothing left to look forward to.
        var hasLooks = InventoryController.CanUpgrade && card is { IsOwned: true, MaxLevel: > 0, Level: not 3 };
        levelSelectorLayer.SetActive(hasLooks);
        for (var i = 0; hasLooks && i < Level.Length; i++) Level[i].Show(card, i + 1, i + 1 == selectedLevel);
    }

    /// <summary>Shows the thing anew when something has been done with it; a new level is shown at once.</summary>
    private void Refresh()
    {
        if (card_ == null || InventoryController.Instance.GetInventoryCardInfo(card_.type, card_.assetId) is not { } card) return;
        if (card.Level > card_.Level)
        {
            SeeLevel(card, card.Level);
            SoundManager.Instance.PlaySound(SOUNDS.WIN, SOUNDPOOL.GAME);
            Large.Frame.Scale = new(.92f);
            Large.Frame.Scale(1, .35f).Ease(Ease.OutBack);
            var animation = card.type == InventoryCardType.FRAME ? upgradeFrameAnimationContainer
                : card.rarity == "COMMON" ? upgradeCommonDiceAnimationContainer
                : upgradeDiceAnimationContainer;
            animation.Object.SetActive(false);
            animation.Object.SetActive(true);
            animation.Play("Play");
            TW.StatsController.CountV2("debug", 1, "item_upgrade", card.Kind, card.assetId, $"{card.Level}");
        }
        Fill(card_ = card);
    }

    private void OnInnerBoxClicked()
    {
        if (!assetTouched_) TW.StatsController.CountV2("debug", 1, "asset_preview_play", card_!.Kind, card_.assetId);
        assetTouched_ = true;
    }

    private void LeftArrowClicked() => Go(-1);
    private void RightArrowClicked() => Go(1);

    private void OnKey(KeyInput key)
    {
        if (key.Key is Key.Left or Key.Right && PopupController.Instance.IsOnTop(Object)) GoTowards(key.Key == Key.Right);
    }

    /// <summary>Goes to the thing to the left or right. In Arabic the next thing is to the left.</summary>
    private void GoTowards(bool right) => Go(right != Frame.IsMirrored ? 1 : -1);

    private void Go(int by)
    {
        var all = InventoryController.Instance.GetOrders(card_!.type);
        var index = sequence_?.Index ?? all.FindIndex(card => (card.type, card.assetId) == (card_.type, card_.assetId));
        CountArrow(by, index);
        if (sequence_ != null)
        {
            sequence_.Go(by, PopupComponent, card => Initialize(card, sequence_, trace_));
            return;
        }
        if (all.Count < 2) return;
        SoundManager.Instance.PlayClickSound();
        // The button was for the first thing only.
        Actions.SetExternalAction(null);
        Show(all[(index + by + all.Count) % all.Count]);
    }

    /// <summary>Counts a press on an arrow. The left one has always been counted as the next.</summary>
    /// <param name="index">The number of the thing that it leads away from.</param>
    internal void CountArrow(int by, int index) =>
        TW.StatsController.CountV2("button", index, by < 0 ? "asset_preview_next" : "asset_preview_prev", card_!.Kind, card_.assetId, trace_);
}

/// <summary>What a thing looks like at one of its levels.</summary>
public sealed class LevelTile : Component
{
    [Bound] private Picture Look = null!, Reached = null!;
    [Bound] private Label Number = null!;
    private int level_;

    public event Action<int>? Chosen;

    protected override void OnCreated() => GetComponent<Toggle>()!.Changed += isOn => { if (isOn && level_ > 0) Chosen?.Invoke(level_); };

    public void Show(InventoryCardInfo card, int level, bool isSelected)
    {
        level_ = 0;
        Look.Art = Art.Pictures.Named(card.LookAt(level))!;
        Number.UpdateTokenAndRefresh("LEVEL_TOKEN", ("NUM", $"{level}"));
        Reached.Object.SetActive(level <= card.Level);
        GetComponent<Toggle>()!.IsOn = isSelected;
        level_ = level;
    }
}
