using System.Globalization;

namespace Duzu;

/// <summary>The mark on a pass that costs less than usual.</summary>
public sealed class SeasonPassDiscountLayer : Component
{
    [Bound] private Label offerPercentParams = null!;

    /// <param name="offer">The discount, "20%"; nothing, or what is no number, for a pass at its usual price.</param>
    public void Init(string offer)
    {
        ResetUi();
        if (ParseDiscount(offer) < 1) return;
        offerPercentParams.UpdateTokenAndRefresh("PRAMS_OFF_TOKEN", ("NUM", offer.Trim()));
        Object.SetActive(true);
    }

    internal static int ParseDiscount(string offer) =>
        int.TryParse(offer.Trim().TrimEnd('%'), NumberStyles.None, CultureInfo.InvariantCulture, out var percent) ? percent : 0;

    private void ResetUi() => Object.SetActive(false);
}
