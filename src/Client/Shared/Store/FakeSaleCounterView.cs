namespace Duzu;

/// <summary>Shows how many are said to be left of what is on sale, where a server wants that. Our own never does: there are always enough.</summary>
public sealed class FakeSaleCounterView : Component
{
    private const int LeastCount = 7;

    [Bound] private Label itemCountText = null!;

    public void Init(SaleMeta? sale)
    {
        Object.SetActive(sale is { MaxSaleCount: > 0, SaleDur: > 0 });
        if (sale == null) return;
        var currentItemCount = CountAt(sale, Utils.SecondsNow());
        itemCountText.UpdateTokenAndRefresh("CHAR_LEFT", ("NUM", $"{currentItemCount:D3}"));
        itemCountText.Color = ViewValues.Color(currentItemCount < sale.MaxSaleCount / 4f ? "berryLine" : "ink");
    }

    /// <summary>How many are left at a moment: all of them at first, then fewer towards its end.</summary>
    internal static int CountAt(SaleMeta sale, long now)
    {
        var left = 1000 * (sale.EndTime - now);
        return left > sale.CountDownDur ? sale.MaxSaleCount : Math.Max(LeastCount, (int)(Math.Clamp((float)left / sale.SaleDur, 0, 1) * sale.MaxSaleCount));
    }
}
