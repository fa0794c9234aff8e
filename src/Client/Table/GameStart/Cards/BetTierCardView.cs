namespace Duzu;

/// <summary>One bet: its name, what it costs and wins, and the button that plays for it.</summary>
public sealed class BetTierCardView : Component
{
    private const string Fallback = "fallback";

    [Bound] private Label TierName = null!;
    [Bound] private SceneObject Tag = null!;
    [Bound] private Label TagText = null!;
    [Bound] private Label EntryText = null!;
    [Bound] private Label RewardText = null!;
    [Bound] private SceneObject SecondPrize = null!;
    [Bound] private Label SecondPrizeText = null!;
    [Bound] private EventsMultiplierSpawner multiplierSpawner = null!;
    [Bound] public Button PlayButton = null!;
    private string style_ = Fallback;

    public int BetIndex { get; private set; } = -1;
    public event Action<int>? Tapped;
    public event Action<int>? Played;

    protected override void OnCreated()
    {
        GetComponent<Button>()!.Clicked += () => Tapped?.Invoke(BetIndex);
        PlayButton.Clicked += () => Played?.Invoke(BetIndex);
    }

    internal void Init(RuleType ruleType, GameType gameType, BetTiers tiers, int betIndex, string playToken)
    {
        BetIndex = betIndex;
        var (selection, bet) = (BetSelectionUIController.Instance, tiers.Bet(betIndex));
        EntryText.Text = Utils.GetLocaleNumber(bet, minDecimalPoints: 2);
        RewardText.Text = Utils.GetLocaleNumber(tiers.Prize(betIndex), minDecimalPoints: 2);
        SecondPrize.SetActive(tiers.SecondPrize(betIndex) > 0);
        SecondPrizeText.Text = Utils.GetLocaleNumber(tiers.SecondPrize(betIndex), minDecimalPoints: 2);
        PlayButton.Label!.UpdateTokenAndRefresh(playToken);
        ApplyTier(selection.GetCard(ruleType, gameType, bet));
        var tag = selection.GetTagToken(ruleType, gameType, bet) ?? "";
        Tag.SetActive(tag.Length > 0);
        TagText.UpdateTokenAndRefresh(tag);
        ShowEvents(new(ruleType, gameType, tiers, betIndex), gameType);
    }

    /// <summary>A style that this version doesn't know looks like a card without one.</summary>
    private void ApplyTier(BetSelectionTierCard? card)
    {
        var looks = GetComponent<Looks>()!;
        looks.Set(style_, false);
        style_ = card is { cardId.Length: > 0 } ? card.cardId.ToLowerInvariant() : Fallback;
        looks.Set(style_, true);
        TierName.Object.SetActive(card is { nameToken.Length: > 0 });
        TierName.UpdateTokenAndRefresh(card?.nameToken ?? "");
    }

    /// <summary>Friends play for the prize alone.</summary>
    internal void ShowEvents(BetEvents events, GameType gameType) => multiplierSpawner.Show(gameType == GameType.TYPE_PRIVATE ? [] : events.Applied);
}
