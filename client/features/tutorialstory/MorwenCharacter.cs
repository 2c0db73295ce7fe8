/*
 * Plays the clip chosen in morwenAnimation: Initialize turns the enum value into a clip name and
 * hands it to PlayAnimation, which leaves the figure alone when the name is empty.
 */
namespace Source.Features.TutorialStory;

/// <summary>What Morwen does in a tutorial.</summary>
public enum MorwenTutorialAnimations { None, clap_small, hello_big, idle_big, idle_small, look_small, show_mid_small, show_up_small, tell_small, yay_small }

/// <summary>Morwen, who guides through a tutorial.</summary>
public sealed class MorwenCharacter : Component
{
    public Figure? figure;
    public MorwenTutorialAnimations morwenAnimation;

    /// <summary>
    /// The part before the first underscore names the clip, so hello_big plays "hello".
    /// show_up_small would end as "show" like show_mid_small, hence its own case.
    /// </summary>
    public void Initialize() => PlayAnimation(GetAnimationAddress(morwenAnimation));

    /// <summary>The figure's clip; empty for none.</summary>
    public static string GetAnimationAddress(MorwenTutorialAnimations animation) => animation switch
    {
        MorwenTutorialAnimations.None => "",
        MorwenTutorialAnimations.show_mid_small => "show",
        MorwenTutorialAnimations.show_up_small => "showUp",
        _ => animation.ToString().Split('_')[0],
    };

    public void PlayAnimation(string address)
    {
        if (address != "") figure?.Play(address);
    }
}
