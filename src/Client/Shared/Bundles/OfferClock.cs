namespace Duzu;

/// <summary>Shows how long an offer lasts, and calls back once when the time is over. Hidden for an offer without an end.</summary>
public sealed class OfferClock : Component
{
    [Bound] private Label TimeText = null!;
    private Func<long>? secondsLeft_;
    private Action? ended_;

    public void Count(Func<long> secondsLeft, Action? ended = null)
    {
        var hasEnd = secondsLeft() > 0;
        Object.SetActive(hasEnd);
        (secondsLeft_, ended_) = hasEnd ? (secondsLeft, ended) : (null, null);
        if (hasEnd) Show();
    }

    protected override void OnEnabled() => Schedule(Show, 1, 1);
    protected override void OnDisabled() => CancelAll();

    private void Show()
    {
        if (secondsLeft_ == null) return;
        var left = secondsLeft_();
        TimeText.Text = LobbyCard.TimeText(left);
        if (left > 0) return;
        var ended = ended_;
        (secondsLeft_, ended_) = (null, null);
        ended?.Invoke();
    }
}
