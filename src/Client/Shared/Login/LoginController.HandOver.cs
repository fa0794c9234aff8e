namespace Duzu;

// The player's record goes to everybody who needs it.
public sealed partial class LoginController
{
    private static void UpdateValuesOnUserGet(UserGetResponse answer)
    {
        var session = SessionController.Instance;
        TWLogger.Log($"UpdateValuesOnUserGet onlineLogin {!session.OnlineLoginInProgress}");
        if (!answer.OfflineUser) session.OnlineLoginInProgress = false;
        var users = UserController.Instance;
        if (answer.isDeleted)
        {
            users.ParseUserGetResponseForDeletedUser(answer);
            return;
        }
        if (answer.user.deleteAccountStarted)
        {
            users.ParseUserGetResponseForDeleteInitiatedUser(answer);
            return;
        }
        var experiments = ExperimentController.Instance;
        experiments.ReInitialize();
        foreach (var (name, variant) in answer.user.experiments) experiments.AddExperiment(name, variant);
        var before = DuzuCache.Pid;
        users.ParseUserGetResponse(answer);
        // A new guest has nothing but this device's memory: it must survive a crash in the next second.
        if (DuzuCache.Pid != before) StoredSettings.Current.Flush();
        // While a remembered record stands in, what needs the server's own word waits for it.
        if (!session.OnlineLoginInProgress) LoginSteps.Settled.Run(answer);
    }
}
