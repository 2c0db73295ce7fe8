using Source.Core.Payment;

namespace Source.Features.LocalStore.Scenes;

/// <summary>The store's own dialog: the player says how his test payment ends. Leaving it is a way to cancel.</summary>
public sealed class PaymentScene : SceneController
{
    public Text? price;

    private Action<StoreAnswer>? _answer;

    public override void Initialize(SceneParameter parameter)
    {
        Core.Payment.LocalStore.Dialog = this;
        _answer = parameter.GetValueAs<Action<StoreAnswer>>("answer");
        if (parameter.GetValueAs<StoreProduct>("product") is { } wanted) price!.Value = wanted.Metadata?.LocalizedPriceString ?? "";
    }

    /// <summary>The second click of two quick ones on a price belongs to that price; it must not answer here.</summary>
    protected override void OnStart() => LetPlayerSee();

    public void Pay() => End(StoreAnswer.Pay);
    public void Cancel() => End(StoreAnswer.Cancel);
    public void Fail() => End(StoreAnswer.Fail);
    public void StaySilent() => End(StoreAnswer.Silence);

    protected override void OnRequestCloseScene()
    {
        Answer(StoreAnswer.Cancel);
        base.OnRequestCloseScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (Core.Payment.LocalStore.Dialog == this) Core.Payment.LocalStore.Dialog = null;
    }

    private void End(StoreAnswer answer)
    {
        Answer(answer);
        CloseScene();
    }

    private void Answer(StoreAnswer answer)
    {
        var tell = _answer;
        _answer = null;
        tell?.Invoke(answer);
    }
}
