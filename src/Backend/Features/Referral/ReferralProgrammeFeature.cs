/*
 * Turns finished games, orders and a purchase route into counts of referral deeds, handing the
 * programme a function that says how much each deed grew.
 */
using Vantor;

namespace Duzu.Backend.Referral;

/// <summary>Tells the programme what players do for it elsewhere.</summary>
public sealed class ReferralProgrammeFeature(ReferralProgramme programme) : Feature
{
    public override void Map(Routes routes) => routes.Change(FeatureApiRoutes.OnPurchase(REFERRAL.Store, "{event}"), programme.Buy);

    public override void OnGameFinished(GameResult result)
    {
        // Someone who left the game gets nothing for it, not even the captures made before
        // leaving.
        if (!result.HasLeft) programme.Count(result.Pid, deed => deed switch
        {
            ReferralDeed.Play => 1,
            ReferralDeed.Win => result.Won ? 1 : 0,
            ReferralDeed.Capture => result.Captures,
            ReferralDeed.Home => result.Homes,
            _ => 0,
        });
    }

    public override void OnOrderGiven(ApiCall call, string pack) => programme.Count(call.Pid, deed => deed == ReferralDeed.Buy ? 1 : 0);
}
