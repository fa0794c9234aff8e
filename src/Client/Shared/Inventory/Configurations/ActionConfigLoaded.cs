/*
 * Re-sorts the inventory through InventoryController once a configuration of a kind named in Start
 * has loaded; for the other kinds, such as STORECONFIG or GIFTCONFIG, running the action changes
 * nothing.
 */
namespace Duzu;

/// <summary>Lists the inventory anew after a configuration of its things was loaded.</summary>
public sealed class ActionConfigLoaded : AbstractAction
{
    private ConfigType type_;

    public static ActionConfigLoaded Create(ConfigType type) => new() { type_ = type };
    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        if (type_ is ConfigType.DICECONFIG or ConfigType.FRAMECONFIG or ConfigType.EMOJICONFIG or ConfigType.EMOJIPACKCONFIG or ConfigType.BOARDCONFIG
            or ConfigType.PAWN
            or ConfigType.TRAIL)
            InventoryController.Instance.RearrangeOrders();
    }
}
