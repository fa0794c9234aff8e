namespace Duzu;

/// <summary>The mark on a pass that costs less than usual.</summary>
public sealed class SeasonPassDiscountLayer : Component
{
    [Bound] private Label offerPercent = null!;

    /// <param name="percent">0 for none.</param>
    public void Init(int percent)
    {
        Object.SetActive(percent > 0);
        offerPercent.Text = $"−{percent}%";
    }
}
