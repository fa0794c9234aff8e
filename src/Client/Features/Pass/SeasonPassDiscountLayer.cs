namespace Duzu;

/// <summary>The mark on a pass that costs less than usual.</summary>
public sealed class SeasonPassDiscountLayer : Component
{
    [Bound] private Label offerPercent = null!;

    /// <param name="percent">0 for none.</param>
    public void Init(int percent)
    {
        ResetUi();
        if (percent <= 0) return;
        offerPercent.Text = $"−{percent}%";
        Object.SetActive(true);
    }

    private void ResetUi() => Object.SetActive(false);
}
