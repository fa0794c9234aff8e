namespace Duzu;

public static partial class ExperimentNames
{
    /// <summary>The experiment with packs of coins or cash: from 2 on what an offer adds stands in the corner.</summary>
    public const string DUZU_CURRENCY_SKU_NEW_UI = "duzu_currency_sku_new_ui";
    /// <summary>The experiment with the time of a sale: it stands on each pack (2), or once above them (3).</summary>
    public const string DUZU_CURRENCY_SKU_SALE_TIMER = "duzu_currency_sku_sale_timer";
    /// <summary>The experiment with offers: they strike the usual amount through (2), or only say how much more there is (3).</summary>
    public const string DUZU_DISCOUNT_MENTIONS = "duzu_discount_mentions";
    /// <summary>The experiment with tags for the best value, and what is most bought.</summary>
    public const string DUZU_STORE_TAGS = "duzu_store_tags";
    /// <summary>
    /// The experiment in which larger packs of cash say how much more they hold for the money; <see cref="DUZU_STORE_COIN_OPTIMISATION"/> is the same
    /// for coins.
    /// </summary>
    public const string DUZU_STORE_REWARDS_OPTIMISATION = "duzu_store_rewards_optimisation";
    public const string DUZU_STORE_COIN_OPTIMISATION = "duzu_store_coin_optimisation";
    /// <summary>The experiment in which the lobby tells of a sale.</summary>
    public const string DUZU_LOBBY_SALE_TAG = "duzu_lobby_sale_tag";
    /// <summary>The experiment that leads players to the free cash when they open the store while there is some.</summary>
    public const string DUZU_FREE_CASH_NUDGE = "duzu_free_cash_nudge_to_cash";
    /// <summary>The experiment in which it's counted which bundles were looked at.</summary>
    public const string DUZU_BUNDLE_VISIBLE_STAT = "duzu_bundle_visible_stat";
    /// <summary>The experiment in which bundles show their things in play, from 2 on.</summary>
    public const string DUZU_STORE_BUNDLE_ANIM = "duzu_store_bundle_anim";
    /// <summary>The experiment in which players who lack coins or cash are shown packs that would do.</summary>
    public const string INSUFFICIENT_POPUP = "duzu_insufficient_popup";
    public const string DUZU_BOARD = "duzu_board";
}
