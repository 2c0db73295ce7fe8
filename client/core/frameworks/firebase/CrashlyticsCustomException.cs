namespace Source.Core.Frameworks.Firebase;

/// <summary>An error that was only told, not thrown: the crash log groups it by its message.</summary>
public sealed class CrashlyticsCustomException(string message) : Exception(message)
{
    public override string StackTrace => "";
}
