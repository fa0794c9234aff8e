namespace Duzu;

/// <summary>Shows how long an offer lasts. What stays has no clock; when the time is over it says so once.</summary>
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
