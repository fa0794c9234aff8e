/*
 * Stores the lobby variant from login in the player's cache, and leaves the cached one alone for
 * an offline user.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool LobbyVariant = HandOver.Add(HandOverStep.LobbyVariants, answer =>
    {
        var experiments = ExperimentController.Instance;
        if (!answer.OfflineUser) experiments.NewLobbyVarient = experiments.GetVariantForExperiment(ExperimentController.ExperimentNames.DUZU_NEW_LOBBY);
    });
}
