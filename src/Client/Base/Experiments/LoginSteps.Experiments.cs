/*
 * Hands Login.Add a callback for the answer when the class's static fields are initialised.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool LobbyVariant = Login.Add(answer =>
    {
        var experiments = ExperimentController.Instance;
    });
}
