namespace Duzu;

/// <summary>A card for each reward, in equal rows. A tap on one tells more of it.</summary>
public sealed class RewardCards : Component
{
    private const float Dealing = .04f, TurnTime = .28f, Largest = 1.3f;

    [Bound] private Button Card = null!;
    private readonly List<(TokkaraPassReward Reward, Button Card)> cards_ = [];

    /// <summary>Of a card that is alone.</summary>
    public float SingleCardScale { get; set; } = 2;

    /// <summary>The player looks at one of them.</summary>
    public event Action? OnRewardClick;

    /// <summary>They fly: nothing else is to be seen then.</summary>
    public event Action? Leaving;

    /// <summary>False when there is nothing to show.</summary>
    public bool Show(IEnumerable<TokkaraPassReward> rewards)
    {
        foreach (var (_, card) in cards_) card.Object.Destroy();
        cards_.Clear();
        foreach (var reward in RewardsResolver.MergeWithFallbackHandling(rewards))
        {
            var card = Views.Copy(Card, Object);
            card.Object.GetComponentInChildren<GenericRewardIconCard>()!.SetReward(reward);
            card.Clicked += () =>
            {
                Log.Tell(OnRewardClick);
                RewardPreviewHandler.TryShowPreviewSequence([.. cards_.Select(one => one.Reward)], cards_.FindIndex(one => one.Card == card));
            };
            cards_.Add((reward, card));
        }
        return cards_.Count > 0;
    }

    /// <summary>They come one after the other.</summary>
    public void Deal()
    {
        Arrange();
        for (var i = 0; i < cards_.Count; i++)
        {
            var card = cards_[i].Card.Frame;
            var scale = card.Scale;
            card.Scale = default;
            card.Scale(scale, TurnTime).Ease(Ease.OutBack).Delay(i * Dealing).CompleteWhenStopped();
        }
    }

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        if (cards_.Count == 0) return;
        var homes = CardRows.Arrange(cards_.Count, Frame.Size, Card.Frame.Size, cards_.Count == 1 ? SingleCardScale : Largest);
        for (var i = 0; i < cards_.Count; i++)
        {
            var card = cards_[i].Card.Frame;
            Tweens.Kill(card.Object);
            (card.LocalPosition, card.Scale) = (homes[i].Place, new(homes[i].Scale));
        }
    }

    /// <summary>Each goes where it's kept.</summary>
    internal async Task Fly(Purse.Arrival? arrival)
    {
        Log.Tell(Leaving);
        var flight = PurseFlight.Start(arrival, Object.GetComponentInParent<PopupComponent>(), [.. cards_.Select(one => PurseFlight.Cargo.Of(one.Reward, one.Card.Frame))]);
        foreach (var (_, card) in cards_) _ = card.Frame.Scale(0, TurnTime).Ease(Ease.InBack);
        await flight;
    }
}
