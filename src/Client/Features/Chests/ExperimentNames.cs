namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_CHESTS_STORE = "duzu_chests_store";
}
