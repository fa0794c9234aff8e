namespace Duzu;

public static partial class ExperimentNames
{
    /// <summary>From 2 on what an offer adds stands in the corner of a pack of coins or cash.</summary>
    public const string DUZU_CURRENCY_SKU_NEW_UI = "duzu_currency_sku_new_ui";
    /// <summary>How long a sale lasts stands on each pack (2), or once above them (3).</summary>
    public const string DUZU_CURRENCY_SKU_SALE_TIMER = "duzu_currency_sku_sale_timer";
    /// <summary>An offer strikes the usual amount through (2), or only says how much more there is (3).</summary>
    public const string DUZU_DISCOUNT_MENTIONS = "duzu_discount_mentions";
    /// <summary>Best value, and most bought.</summary>
    public const string DUZU_STORE_TAGS = "duzu_store_tags";
    /// <summary>Larger packs say how much more they hold for the money: of cash, and of coins.</summary>
    public const string DUZU_STORE_REWARDS_OPTIMISATION = "duzu_store_rewards_optimisation";
    public const string DUZU_STORE_COIN_OPTIMISATION = "duzu_store_coin_optimisation";
    /// <summary>The lobby tells of a sale.</summary>
    public const string DUZU_LOBBY_SALE_TAG = "duzu_lobby_sale_tag";
    /// <summary>Who opens the store while there is free cash is led there.</summary>
    public const string DUZU_FREE_CASH_NUDGE = "duzu_free_cash_nudge_to_cash";
    /// <summary>Bundles that were looked at are counted.</summary>
    public const string DUZU_BUNDLE_VISIBLE_STAT = "duzu_bundle_visible_stat";
    /// <summary>From 2 on bundles show their things in play.</summary>
    public const string DUZU_STORE_BUNDLE_ANIM = "duzu_store_bundle_anim";
    /// <summary>Who lacks coins or cash is shown packs that would do.</summary>
    public const string INSUFFICIENT_POPUP = "duzu_insufficient_popup";
    public const string DUZU_BOARD = "duzu_board";
}
