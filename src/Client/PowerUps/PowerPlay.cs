namespace Duzu;

/// <summary>Free power-ups for some time.</summary>
public static class PowerPlay
{
    /// <summary>Tells the statistics which grant an answer brought.</summary>
    internal static void CountGrant(JSONNode loginData, string answer)
    {
        if (loginData.Exists) TW.StatsController.CountV2("debug", 1, loginData["freePowerUp"]["featureData"]["featureGrantTime"].Text, "powerup_booster", "", answer);
    }
}
