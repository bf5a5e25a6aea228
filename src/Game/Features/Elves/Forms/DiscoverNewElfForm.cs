namespace Vantry.Game;

/// <summary>Introduces an elf that the player has met for the first time.</summary>
public sealed class DiscoverNewElfForm : IntroductionForm
{
    private Place m_ObjMain = null!;
    private UINode m_IconParent = null!, m_ImageQuality = null!, m_BtnSkip = null!;

    protected override UINode Build()
    {
        m_ObjMain = new Place(Texts.Say("新精灵！"), Scenery.Garden, 440) { Least = 300 };
        m_ObjMain.CloseButton.ActiveSelf = false;
        m_ObjMain.Stage.With(new Rays(Theme.Lamp.Light(0.2f)).Put(-325, -160, 1400), new UINode("Elf").As(out m_IconParent).Over(),
            new Button("BtnNext").OnClicked(GoOn).Over());
        m_ObjMain.Float.Add(new UINode("Quality").As(out m_ImageQuality).Put(57, 185, 130, 130));
        m_ObjMain.Lay(BuildWords());
        m_ObjMain.Act(Ui.Button(Texts.Say("欢迎回家"), Theme.Go, GoOn));
        m_ObjMain.Add(Ui.Button(Texts.Say("跳过"), Theme.Calm, SkipOthers).As(out m_BtnSkip).Named("BtnSkip").Sized(112, 60).At(1, 1, -20, -26));
        return m_ObjMain;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        if (userData is not DRElfConfig elf)
        {
            WhileOpen.Delay(0, Close);
            return;
        }
        Introduce(elf);
    }

    private void Introduce(DRElfConfig elf)
    {
        m_BtnSkip.ActiveSelf = GameEntry.UIPopupMgr.HasNext(UIFormId.DiscoverNewElfForm);
        Clear();
        Introduce(elf, $"{elf.Name} {Texts.Get("Common/Level1", elf.Level)}");
        m_ImageQuality.Add(Ui.Picture(UIExtension.GetQualitypjSpritePath((int)elf.Quality), 130).At(0.5f, 0.5f));
        var hero = m_IconParent.Add(Ui.Hero(new ElfView(elf.Look, ElfBody.Cute, 600), (int)elf.Quality, 460).Stand(375, 842));
        hero.LocalScale = Vector3.Zero;
        hero.ScaleTo(1, 0.5f).SetEase(Eases.OutBack);
        Effects.PlayInForm("MergeJuElfEff", m_IconParent.Add(new UINode("Effect", 1, 1).Mid(375, 560)));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        Clear();
        if (!isShutdown)
        {
            GuideManager.Instance.CheckNewUserGuide_CloseDiscoverNewElfForm();
        }
    }

    private void Clear()
    {
        m_IconParent.DestroyChildren();
        m_ImageQuality.DestroyChildren();
    }

    // Elves that have come together are introduced one after another, without closing the form.
    private void GoOn()
    {
        if (GameEntry.UIPopupMgr.TakeNext(UIFormId.DiscoverNewElfForm) is DRElfConfig next)
        {
            Introduce(next);
        }
        else
        {
            Close();
        }
    }

    private void SkipOthers()
    {
        while (GameEntry.UIPopupMgr.TakeNext(UIFormId.DiscoverNewElfForm) != null)
        {
        }
        Close();
    }
}
