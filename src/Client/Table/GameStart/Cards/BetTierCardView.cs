/*
 * Draws one bet as a card and reports clicks on its play button. Init keeps the data, fills the
 * amounts, then dresses the card for its tier, sets the tag and works out the event multipliers.
 * Because a card may get Init again for another bet, each step also clears or hides what the new
 * bet lacks. The owner sets the button's text and whether it can be pressed, and listens to
 * Played. The carousel's callbacks store two page numbers that OnFrame compares to choose the
 * card's look.
 */
namespace Duzu;

/// <summary>What a card shows: a bet, and what goes with it.</summary>
/// <param name="betIndex">The bet's place among all bets.</param>
/// <param name="maxBetIndex">The place of the highest bet that the player can afford.</param>
/// <param name="secondReward">The coins for second place; 0 for none.</param>
public sealed record BetTierCardData(int betIndex, int maxBetIndex, long entryAmount, long rewardAmount, long secondReward, RuleType ruleType,
    GameType gameType, BetSelectionTierCard? tierCard, string? tagToken)
{
    /// <summary>
    /// Decides in RefreshEventMultipliers that neither multipliers nor the level-up text appear.
    /// </summary>
    public bool isPrivate => gameType == GameType.TYPE_PRIVATE;
}

/// <summary>One bet: its name, what it costs and wins, and the button that plays for it.</summary>
public sealed class BetTierCardView : Component, IBannerSnapCell
{
    private const string PLAY_TOKEN_START = "START_TEXT", PLAY_TOKEN_CREATE = "CREATE_GENERIC";

    [Bound] private Label TierName = null!;
    [Bound] private SceneObject Tag = null!;
    [Bound] private Label TagText = null!;
    [Bound] private Label EntryText = null!;
    [Bound] private Label RewardText = null!;
    [Bound] private SceneObject SecondPrize = null!;
    [Bound] private Label SecondPrizeText = null!;
    [Bound] private EventsMultiplierSpawner multiplierSpawner = null!;
    [Bound] private SceneObject levelUpText = null!;
    [Bound] public Button PlayButton = null!;

    // What the tier dresses.
    [Bound] private UIGradientLut bgGradient = null!, borderStroke = null!, innerStroke = null!, containerRewardStroke = null!;
    [Bound] private Shape containerReward = null!, winIconBg = null!, winIconStroke = null!, TitleLayerBg = null!;
    [Bound] private SceneObject TitleLayer = null!;
    [Bound] private Picture headerTierIcon = null!, AsideIcon = null!;
    [Bound] private Label AsideName = null!, AsideBet = null!;
    /// <summary>
    /// The card's own page and the page in the middle. Both start at 0, so a card counts as the
    /// middle one until the carousel says otherwise.
    /// </summary>
    private int page_, middle_;

    private BetTierCardData? data_;
    private BetEvents? events_;

    /// <summary>
    /// Gives -1 until Init has run, which is no valid place in a list of bets.
    /// </summary>
    public int BetIndex => data_?.betIndex ?? -1;
    public event Action<int>? Played;

    /// <summary>
    /// BetIndex is read at the click and not here, so this one subscription keeps reporting the
    /// right bet after the card is given another.
    /// </summary>
    protected override void OnCreated() => PlayButton.Clicked += () => Played?.Invoke(BetIndex);

    internal void Init(BetTierCardData data)
    {
        // Must be set before RefreshEventMultipliers at the end, which reads the bet from this
        // field and not from the parameter.
        data_ = data;
        EntryText.Text = Utils.GetLocaleNumber(data.entryAmount, minDecimalPoints: 2);
        AsideBet.Text = Utils.GetLocaleNumber(data.entryAmount);
        RewardText.Text = Utils.GetLocaleNumber(data.rewardAmount, minDecimalPoints: 2);
        // A second reward of 0 hides the whole block; its label is still written below, but isn't
        // seen.
        SecondPrize.SetActive(data.secondReward > 0);
        SecondPrizeText.Text = Utils.GetLocaleNumber(data.secondReward, minDecimalPoints: 2);
        ApplyTier(data.tierCard);
        // A missing tag becomes an empty token, which ApplyTag takes as the sign to hide the tag.
        ApplyTag(data.tagToken ?? "");
        RefreshEventMultipliers();
    }

    /// <summary>Says what the button does: friends need a table first, and its code.</summary>
    internal void SetPlayState(TeamPartnerType partnerType, GameType gameType) =>
        PlayButton.Label!.UpdateTokenAndRefresh(gameType == GameType.TYPE_PRIVATE || partnerType == TeamPartnerType.FRIENDS
            ? PLAY_TOKEN_CREATE
            : PLAY_TOKEN_START);

    internal void SetPlayInteractable(bool interactable) => PlayButton.Interactable = interactable;

    private void ApplyTag(string token)
    {
        Tag.SetActive(token.Length > 0);
        TagText.UpdateTokenAndRefresh(token);
    }

    /// <summary>
    /// Without a tier card the style is looked up with a null id, the title layer is hidden and
    /// both names are blanked.
    /// </summary>
    private void ApplyTier(BetSelectionTierCard? card)
    {
        ApplyStyle(BetCardViewCompByTier.Find(card?.cardId));
        var token = card?.nameToken ?? "";
        TitleLayer.SetActive(token.Length > 0);
        // The else branch matters on a card that is used again: without it the name of the
        // previous tier would stay in the labels.
        foreach (var name in new[] { TierName, AsideName })
            if (token.Length > 0) name.UpdateTokenAndRefresh(token);
            else name.UpdateTextAndRefresh("");
    }

    /// <summary>
    /// Writes all parts of the style on each call, with no test for what changed, so that no colour
    /// or stroke of an earlier tier is left. The components fetched here must sit on the same
    /// objects as the bound shapes.
    /// </summary>
    private void ApplyStyle(BetCardViewCompByTier style)
    {
        style.innerStrokeProperty.Apply(innerStroke);
        style.borderStrokeProperty.Apply(borderStroke);
        style.bgGradientProperty.Apply(bgGradient);
        style.containerRewardDropShadowProperty.Apply(containerReward.GetComponent<UIDropShadow>());
        style.containerRewardStrokeProperty.Apply(containerRewardStroke);
        style.winBgDropShadowProperty.Apply(winIconBg.GetComponent<UIDropShadow>());
        style.winIconStrokeOutlineProperty.Apply(winIconStroke.GetComponent<RectOutline>());
        (containerReward.Color, winIconBg.Color, winIconStroke.Color) = (style.winAmountBgColor, style.winIconBgColor, style.winIconStrokeColor);
        // The same icon stands in the header and in the aside look. A style with an empty icon
        // name hides both.
        foreach (var icon in new[] { headerTierIcon, AsideIcon })
        {
            icon.Art = style.headerTierIcon;
            icon.Object.SetActive(style.headerTierIcon.Length > 0);
        }
        style.uiGradientLutPropertyHeaderBg.Apply(TitleLayerBg.GetComponent<UIGradientLut>());
        style.boxShadowPropertyHeaderBg.Apply(TitleLayerBg.GetComponent<UIBoxShadow>());
        style.shadowPropertyHeaderBg.Apply(TitleLayerBg.GetComponent<Shadow>());
        TierName.GetComponent<TextOutlineColor>()!.OutlineColor = style.headerTitleOutlineColor;
        GetComponent<Shape>()!.Color = style.edgeColor;
    }

    /// <summary>Shows the events that get more points from the bet; friends play for the prize alone.</summary>
    internal void RefreshEventMultipliers()
    {
        // Events may end before the card has a bet; then there is nothing to refresh.
        if (data_ is not { } data) return;
        // Built anew each time, so a refresh after an event has ended sees the present state.
        // EmitMultiplierStat later counts from this same object.
        events_ = new(data.ruleType, data.gameType, data.entryAmount, data.betIndex, data.maxBetIndex);
        multiplierSpawner.Show(data.isPrivate ? [] : events_.Applied);
        // Shows only when the spawner has nothing to show: a bet that isn't private, no applied
        // event, and multipliers switched on. One applied event is enough to hide it.
        levelUpText.SetActive(!data.isPrivate && events_.Applied.Count == 0 && EventsMultiplierController.Instance.isMultiplierEnabled);
    }

    void IBannerSnapCell.OnSetUp(int inBannerIndex) => page_ = inBannerIndex;
    void IBannerSnapCell.OnCenterBannerChanged(int inBannerIndex) => middle_ = inBannerIndex;

    /// <summary>
    /// Checked each frame because both the middle page and the "broad" look can change while the
    /// card lives. With page 2 and middle 3 the card goes aside, but only if "broad" is set.
    /// </summary>
    protected override void OnFrame() => GetComponent<Looks>()!.Set("aside", page_ != middle_ && GetComponent<Looks>()!.Has("broad"));

    /// <summary>
    /// Does nothing before Init, when there are no events to count.
    /// </summary>
    internal void EmitMultiplierStat() => events_?.Count();
}
