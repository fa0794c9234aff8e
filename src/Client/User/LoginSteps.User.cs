/*
 * Hands the parts of a login's answer to the controllers that keep them, and a receipt's balances
 * to the user's. The field initialisers do the registering; the bools only give the Add calls a
 * place to run.
 */
namespace Duzu;

/// <summary>The steps that those of the features rely on.</summary>
public static partial class LoginSteps
{
    private const int First = -3, Second = -2, Third = -1;

    public static readonly bool Online = Login.Add(answer => UserController.Instance.OnOnlineLoginComplete(answer.OfflineUser), First);
    public static readonly bool Experiments = Login.Add(answer =>
    {
        // A login made offline leaves the cached values as they are.
        if (!answer.OfflineUser) UserController.Instance.UpdateCachedExperimentValues();
    }, Second);
    public static readonly bool AdRevenue = Login.Add(answer => Utils.SaveAdWatchRevenueMetaToCache(answer.user.adRevenueMeta));
    public static readonly bool Documents = Login.Add(answer =>
    {
        ConfigurationController.Instance.OnUserGet(answer.user);
    }, Third);
    public static readonly bool Rooms = Login.Add(answer => UserController.Instance.TakeRooms(answer));

    /// <summary>
    /// TakeBalances does nothing when coins and cash are both null, and passes Unchanged for one
    /// that is missing.
    /// </summary>
    public static readonly bool Balances = Receipt.Add(receipt => UserController.Instance.TakeBalances(receipt));
}
