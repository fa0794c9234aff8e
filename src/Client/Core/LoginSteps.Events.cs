namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool NewSession = ServerHandOver.Add(ServerHandOverStep.EventTracker, _ => EventTracker.Instance.OnNewSesssion());
}
