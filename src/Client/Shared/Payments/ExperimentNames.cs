namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_LOCAL_CURRENCIES = "duzu_local_currencies";
}
