namespace Duzu;

/// <summary>The steps that those of the features rely on.</summary>
public static partial class LoginSteps
{
    private const int First = -2, Second = -1;

    public static readonly bool Online = Login.Add(answer => UserController.Instance.OnOnlineLoginComplete(answer.OfflineUser), First);
    public static readonly bool Documents = Login.Add(answer => ConfigurationController.Instance.OnUserGet(answer.user), Second);
}
