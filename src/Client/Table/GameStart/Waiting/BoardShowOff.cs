namespace Duzu;

/// <summary>Whoever has played on somebody's board can have it, too, for a while.</summary>
public static class BoardShowOff
{
    private const string Place = "board";
    private const long Day = 86_400;

    /// <summary>None for who doesn't want to know of others' boards.</summary>
    public static IEnumerable<BundlePackData> Offers => DuzuCache.BoardShowOffFeatureToggleOn ? BundleController.Instance.At(Place) : [];

    /// <summary>Beside the way to the store.</summary>
    public static LobbyNews? News()
    {
        if (Offers.FirstOrDefault() is not { } pack || BundleItemCard.Read(pack.items) is not [var board, ..]) return null;
        return new($"{pack.id} {Utils.SecondsNow() / Day}", "BOARD_OFFER_NEWS")
        {
            Args = new() { ["BOARD"] = BundleItemCard.Describe(board) }, Picture = RewardRendererHelper.GetRenderValues(board).Art, SecondsLeft = () => BundleController.Instance.SecondsLeft(pack),
            Open = ActionShowStore.Create(pack.id, "board_flaunt_offer").RunAction,
        };
    }
}
