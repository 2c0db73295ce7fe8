namespace Source.Features.EmailRegistration.Scenes;

/// <summary>Thanks for signing up. However it is closed, the chips fly into the wallet.</summary>
public sealed class AccountReadyScene : SceneController
{
    public SkinableText? amount;
    public ChipsStream? chips;

    public override void Initialize(SceneParameter parameter)
    {
        long brought = parameter.GetValueAs<long>("chips");
        amount?.Value = "+" + brought.ToChipString();
        chips?.HoldBack(brought);
    }
}
