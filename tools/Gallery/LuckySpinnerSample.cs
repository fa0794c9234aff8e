/*
 * Shows the lucky spinner and its odds with invented wheels. Prepare signs the player in, sets the
 * turns left and loads both wheels into the shared controller. Each Fill calls it before touching
 * its popup, and the odds sample then reads the gold fields back from that controller.
 */
namespace Gallery;

/// <summary>The first free turn.</summary>
internal class LuckySpinnerSample : ISample
{
    public virtual string View => "Popups/Lobby/LuckySpinnerPopup";

    /// <summary>
    /// One configuration covers levels 1 to 99. The rewards are JSON in plain strings, so a slip in
    /// one shows only when it is parsed here.
    /// </summary>
    private static JSONNode Wheel(params (double Chance, string Reward)[] fields) => Records.ToNode(new LuckySpinner
    {
        taskCount = 3, wheelConfigs = [new()
        {
            minLevel = 1, maxLevel = 99, pkgId = "gold_spinner", amount = [1],
            wheelReward = [.. fields.Select(field => new WheelReward { chance = field.Chance, resolvedReward = JSONNode.Parse(field.Reward) })],
        }],
    });

    protected static void Prepare()
    {
        SamplePlayer.SignIn();
        LuckySpinnerController.Instance.SetLuckySpinnerUserData(new() { freeSpinner = 1, goldSpinnerPurchaseLeft = 3 });
        var config = JSONNode.Object();
        // The eight chances add up to 100: 5 + 20 + 8 + 25 + 2 + 16 + 8 + 16. Change one and
        // another has to give way to keep that sum.
        config["normalSpinner"] = Wheel((5, """{ "coins": 500 }"""), (20, """{ "cash": 1 }"""),
            (8, """{ "assets": { "rent": { "dice": { "id": { "21": 86400000 } } } } }"""), (25, """{ "coins": 60 }"""), (2, """{ "goldSpinner": 1 }"""),
                (16, """{ "fragments": { "reward": { "skuByRarityNumber": { "COMMON": 1 }, "grantedFragmentsByRarity": { "COMMON": 3 } } } }"""),
                (8, """{ "chests": { "reward": { "BRONZE": { "count": 1 } } } }"""), (16, """{ "coins": 120 }"""));
        // Also 100 in all: 4 + 22 + 14 + 22 + 5 + 13 + 8 + 12.
        config["goldSpinner"] = Wheel((4, """{ "assets": { "reward": { "dice": { "id": ["16"] } } } }"""), (22, """{ "cash": 15 }"""),
            (14, """{ "chests": { "reward": { "GOLD": { "count": 1 } } } }"""), (22, """{ "coins": 1500 }"""), (5, """{ "cash": 60 }"""),
                (13, """{ "fragments": { "reward": { "skuByRarityNumber": { "EPIC": 2 }, "grantedFragmentsByRarity": { "EPIC": 4 } } } }"""),
                (8, """{ "vantor": [{ "album": { "cardPack": { "id": "GOLD" }, "fallback": { "coins": 800 } } }] }"""), (12, """{ "coins": 2500 }"""));
        LuckySpinnerController.Instance.LoadConfigAction(config);
    }

    public virtual void Fill(SceneObject view)
    {
        Prepare();
        view.GetComponent<LuckySpinnerPopup>()!.OnPopupEnable();
    }
}

internal sealed class LuckySpinnerOddsSample : LuckySpinnerSample
{
    public override string View => "Popups/Lobby/LuckySpinnerOddsPopup";

    public override void Fill(SceneObject view)
    {
        Prepare();
        // Takes the fields from the controller, so the odds match the wheel loaded by Prepare.
        view.GetComponent<LuckySpinnerOddsPopup>()!.Fill(LuckySpinnerController.Instance.FieldsOf(SpinnerType.goldSpinner));
    }
}
