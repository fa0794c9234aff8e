using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Promotions;

/// <summary>Tells each player the promotions that are for them: Content/promotions.json.</summary>
public sealed class PromotionsFeature(Orders orders, ContentFiles content) : Feature
{
    /// <param name="FromLevel">The least level of players who see the promotion.</param>
    /// <param name="PoorerThan">Only players with fewer coins than this see the promotion; 0 for any.</param>
    /// <param name="Unpaid">Whether the promotion is only for players who have never paid for anything.</param>
    private abstract record ForSome(Recurring? When, int FromLevel, long PoorerThan, bool Unpaid)
    {
        public bool IsFor(Player player, bool hasPaid) =>
            (When is not { } when || when.At(ServerTime.Now) != null) && player.Level >= FromLevel
                && (PoorerThan == 0 || player.Coins < PoorerThan) && !(Unpaid && hasPaid);
    }

    private sealed record Promotion(PromoData Shows, Recurring? When = null, int FromLevel = 0, long PoorerThan = 0, bool Unpaid = false) :
        ForSome(When, FromLevel, PoorerThan, Unpaid), IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Shows is not { id.Length: > 0 } || Shows.url.Length > 0 && Shows.url[0] != '/' && !Shows.url.StartsWith("https://", StringComparison.Ordinal))
                throw new JsonException("A promotion has a name, and leads to a place of the game or a page");
        }
    }

    /// <param name="Url">What the lobby's tile for offers leads to.</param>
    private sealed record SaleButton(string Url, Recurring? When = null, int FromLevel = 0, long PoorerThan = 0, bool Unpaid = false)
        : ForSome(When, FromLevel, PoorerThan, Unpaid);

    private sealed record Wall(Promotion[] Promotions, SaleButton[]? SaleButton = null);

    private readonly Content<Wall> wall_ = content.Open<Wall>("promotions");

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        user["promotions"] = PromotionsFor(call);
        // Clients take silence for the bundles.
        if (FindSaleButton(call) == null) user["experiments"]["duzu_lobby_sale_button"] = 1;
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["promotions"] = PromotionsFor(call);

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        if (FindSaleButton(call) is { } named) answer["lobbySaleButtonUrl"] = named.Url;
    }

    private SaleButton? FindSaleButton(ApiCall call)
    {
        var hasPaid = orders.Of(call.Pid).Count > 0;
        return wall_.Always.SaleButton?.FirstOrDefault(button => button.IsFor(call.Player, hasPaid));
    }

    private JSONNode PromotionsFor(ApiCall call)
    {
        var hasPaid = orders.Of(call.Pid).Count > 0;
        return Records.ToNode(wall_.Always.Promotions.Where(promotion => promotion.IsFor(call.Player, hasPaid)).Select(promotion => promotion.Shows).ToArray());
    }
}
