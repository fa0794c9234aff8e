namespace Duzu;

/// <summary>A card for each reward, in equal rows. A tap on one tells more of it.</summary>
public sealed class RewardCards : Component
{
    private const float Dealing = .04f, TurnTime = .28f, Largest = 1.3f;

    [Bound] private Button RewardCardTemplate = null!;
    private readonly List<(TokkaraPassReward Reward, Button Card)> cardElements_ = [];

    /// <summary>The scale of a card that is alone.</summary>
    public float SingleCardScale { get; set; } = 2;

    /// <summary>Told when the player taps a card.</summary>
    public event Action? OnRewardClick;

    /// <summary>Told when the cards begin to fly, so that everything else can hide.</summary>
    public event Action? Leaving;
    /// <summary>Told when the last card has arrived.</summary>
    public event Action? Gone;

    /// <summary>Shows rewards; false when there is nothing to show.</summary>
    /// <param name="rewards">What is alike becomes one card.</param>
    /// <param name="place">The place of each reward in the order; null for the usual order.</param>
    public bool Show(IEnumerable<TokkaraPassReward> rewards, Func<TokkaraPassReward, int>? place = null)
    {
        foreach (var (_, card) in cardElements_) card.Object.Destroy();
        cardElements_.Clear();
        foreach (var reward in RewardsResolver.MergeWithFallbackHandling(rewards).OrderBy(reward => place?.Invoke(reward) ?? 0))
        {
            var card = Views.Copy(RewardCardTemplate, Object);
            card.Object.GetComponentInChildren<GenericRewardIconCard>()!.SetReward(reward);
            card.Clicked += () =>
            {
                Log.Tell(OnRewardClick);
                RewardPreviewHandler.TryShowPreviewSequence([.. cardElements_.Select(one => one.Reward)], cardElements_.FindIndex(one => one.Card == card));
            };
            cardElements_.Add((reward, card));
        }
        setRewardPositions();
        return cardElements_.Count > 0;
    }

    /// <summary>Brings the cards one after the other.</summary>
    public void Deal()
    {
        setRewardPositions();
        for (var i = 0; i < cardElements_.Count; i++)
        {
            var card = cardElements_[i].Card.Frame;
            var scale = card.Scale;
            card.Scale = default;
            card.Scale(scale, TurnTime).Ease(Ease.OutBack).Delay(i * Dealing).CompleteWhenStopped();
        }
    }

    protected override void OnRectChanged() => setRewardPositions();

    private void setRewardPositions()
    {
        if (cardElements_.Count == 0) return;
        var homes = CardRows.Arrange(cardElements_.Count, Frame.Size, RewardCardTemplate.Frame.Size, cardElements_.Count == 1 ? SingleCardScale : Largest);
        for (var i = 0; i < cardElements_.Count; i++)
        {
            var card = cardElements_[i].Card.Frame;
            Tweens.Kill(card.Object);
            (card.LocalPosition, card.Scale) = (homes[i].Place, new(homes[i].Scale));
        }
    }

    /// <summary>Lets each card fly to where it's kept.</summary>
    internal async Task Fly(Purse.Arrival? arrival)
    {
        Log.Tell(Leaving);
        var flight = ActionFlyRewardToHud.Create(arrival, Object.GetComponentInParent<PopupComponent>(),
            [.. cardElements_.Select(one => FlyingReward.Of(one.Reward, one.Card.Frame))])
            .Fly();
        foreach (var (_, card) in cardElements_) _ = card.Frame.Scale(0, TurnTime).Ease(Ease.InBack);
        await flight;
        Log.Tell(Gone);
    }
}
