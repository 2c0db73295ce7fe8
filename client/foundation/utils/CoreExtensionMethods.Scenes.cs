using Source.Core.L10n;

namespace Source.Core;

public static partial class CoreExtensionMethods
{
    public static Game? ToGame(this string gameSlug) => App.Instance.Data.Games.GetGame(gameSlug);

    public static T? GetSceneController<T>(this Scene scene) where T : class => scene.FindAll<T>().FirstOrDefault();

    // ---- translated texts

    /// <summary>The name of the translation that a text shows; empty when it shows none.</summary>
    public static string GetSlug(this SkinableText skinableText) => skinableText.GetComponent<LocalizedText>()?.TranslationSlug ?? "";

    public static void SetSlug(this SkinableText skinableText, string slug, TextReplacement? textReplacements = null)
    {
        var localized = skinableText.GetComponent<LocalizedText>();
        if (localized == null)
        {
            Log.Error(skinableText.SceneObject.Name + " has no LocalizedText Component attached!");
            // The scene is wrong, but the player gets to read the text.
            localized = skinableText.SceneObject.AddComponent<LocalizedText>();
        }
        localized.TranslationSlug = slug;
        localized.SetReplacements(textReplacements);
    }

    // ---- animations of scene files

    /// <summary>Plays the tween animations on the object and below it from their start; all of them when no id is given.</summary>
    /// <param name="playCompletedBackwards">Those that stand at their end go back instead.</param>
    public static Tween[] PlayChildrenAnimations(this SceneObject go, string? animationId = null, bool playCompletedBackwards = false)
    {
        var played = new List<Tween>();
        foreach (var animation in go.GetComponentsInChildren<TweenAnimation>())
        {
            if (!string.IsNullOrEmpty(animationId) && animation.Id != animationId) continue;
            if (animation.Tween is not { } tween)
            {
                Log.Warning($"Did you forget to set AutoKill to false for the animation on {animation.SceneObject.Name}?");
                continue;
            }
            if (playCompletedBackwards && tween.IsComplete) tween.PlayBackwards();
            else tween.Restart();
            played.Add(tween);
        }
        return [.. played];
    }

    public static IEnumerator<Wait> WaitForTweensToComplete(this Tween[] tweens)
    {
        while (Array.Exists(tweens, tween => tween.IsPlaying)) yield return Wait.Frame;
    }

    public static IEnumerator<Wait> PlayAndWaitForChildrenAnimations(this SceneObject go, string animationId) =>
        go.PlayChildrenAnimations(animationId).WaitForTweensToComplete();

    // ---- templates

    /// <summary>Seconds until something shows without the pictures that are still missing: the player's money must not wait for a ring round his picture.</summary>
    private const double PatienceForSkin = 4;

    /// <summary>A copy of a template that stays hidden until its skin is on, even when the caller closes meanwhile.</summary>
    public static SceneObject InstantiateAndSkin(
        this Component me, SceneObject original, SceneObject? parent, bool worldPositionStays = false) =>
        HideUntilSkinned(original.Copy(worldPositionStays ? null : parent), parent);

    public static T InstantiateAndSkin<T>(
        this Component me, T original, SceneObject? parent, bool worldPositionStays = false) where T : Component
    {
        var copy = original.Copy(worldPositionStays ? null : parent);
        HideUntilSkinned(copy.SceneObject, parent);
        return copy;
    }

    private static SceneObject HideUntilSkinned(SceneObject instance, SceneObject? parent)
    {
        instance.SetParent(parent);
        bool active = instance.ActiveSelf;
        instance.SetActive(false);
        App.Instance.StartRoutine(ShowWhenSkinned(instance, active));
        return instance;
    }

    private static IEnumerator<Wait> ShowWhenSkinned(SceneObject instance, bool active)
    {
        var waiting = instance.GetComponentsInChildren<ISkinable>(includeInactive: true);
        foreach (var skinable in waiting) _ = skinable.SetSkinAsync(sendDownloadEvent: true);
        double until = Time.Now + PatienceForSkin;
        while (waiting.RemoveAll(skinable => skinable.HasFinishedLoading || !skinable.SceneObject.IsAlive()) >= 0 && waiting.Count > 0 && Time.Now < until)
            yield return Wait.Frame;
        // Text and layout settle before the player sees them.
        yield return Wait.EndOfFrame;
        yield return Wait.EndOfFrame;
        if (instance.IsAlive()) instance.SetActive(active);
    }
}
