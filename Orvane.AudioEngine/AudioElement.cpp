/*
 * Registers the sound description type with the engine and names the members that make up its
 * fields, so that descriptions can be loaded as assets by key.
 */
#include "Orvane.AudioEngine/AudioElement.h"

#include "Engine/Audio/AudioClip.h"

namespace AudioCore {
namespace {

const Engine::Register<AudioElement> classes;

}  // namespace

void AudioElement::DeclareFields(Framework::Fields<AudioElement> fields) {
  using Self = AudioElementDescription;  // the base class, which has all these members
  // A member added to AudioElementDescription has to be listed here too, or it isn't declared as a
  // field. The two fade effects declare their Duration themselves.
  Framework::Members<&Self::AssetReference, &Self::AssetReferences, &Self::AssetState, &Self::StartupState,
                     &Self::DopplerLevel, &Self::SpatialBlend, &Self::AudioRolloffMode, &Self::AudioElementType,
                     &Self::Spread, &Self::MinDistance, &Self::MaxDistance, &Self::MinDelay, &Self::MaxDelay,
                     &Self::AvoidRepeatingCount, &Self::IsLoop, &Self::FadeOutEnabled, &Self::FadeInEnabled, &Self::Bus,
                     &Self::FadeOutEffect, &Self::FadeInEffect, &Self::PresetId>()(fields);
}

}  // namespace AudioCore
